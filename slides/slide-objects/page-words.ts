// Words that pages put before what a document says. They belong to the page and stay as they are in every language.

export const speakerPrefix = '讲员：'
export const passagePrefix = '经文：'
/** How older documents begin the passage of a page. */
export const olderPassagePrefix = /^演示信息 *[·•] */
