// The pictures that come with the program.

export interface ShippedBackground {
  id: string
  title: string
  category: 'nature' | 'festival' | 'general'
  /** Path in the folder of shipped pictures. */
  image: string
}

const background = (
  id: string,
  title: string,
  category: ShippedBackground['category'],
  folder: 'backgrounds' | 'templates',
): ShippedBackground => ({ id, title, category, image: `${folder}/${id}.jpg` })

/** Those of the templates are offered too. */
export const imageBackgrounds: readonly ShippedBackground[] = [
  background('blue-hour', '蓝调时分', 'nature', 'backgrounds'),
  background('alpine', '群山初晓', 'nature', 'backgrounds'),
  background('coast', '潮声暮色', 'nature', 'backgrounds'),
  background('bamboo', '竹林听雨', 'nature', 'backgrounds'),
  background('twilight', '远谷霞光', 'nature', 'backgrounds'),
  background('mist', '清明烟雨', 'festival', 'templates'),
  background('autumn', '重阳秋径', 'festival', 'templates'),
  background('spring', '新春梅灯', 'festival', 'templates'),
  background('lantern', '灯巷元夕', 'festival', 'templates'),
  background('dragon-boat', '江上龙舟', 'festival', 'templates'),
  background('moon', '中秋月湾', 'festival', 'templates'),
  background('candles', '琥珀烛光', 'general', 'backgrounds'),
  background('silk', '香槟流纱', 'general', 'backgrounds'),
  background('gathering', '暖桌茶叙', 'general', 'templates'),
  background('family', '亲子手作', 'general', 'templates'),
  background('meeting', '静谧深蓝', 'general', 'templates'),
  background('violet', '暮紫微光', 'general', 'templates'),
]

/** The address of a shipped picture, by its path in the folder of pictures. */
export function backgroundUrl({ image }: { image: string }): string {
  return new URL(`./assets/${image}`, import.meta.url).href
}
