// Pages that are written for the moment: a title, a text and a picture.

import type { QuickPageContent } from '../../common/flow-records.ts'
import type { QuickPageFrame } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { checkPicture, readMediaFile } from '../../media/clips.ts'
import { renderQuickPage } from '../quick-page.ts'
import type { CueKind, FrameKind } from './kind.ts'

export const quickPage: FrameKind<QuickPageFrame> & CueKind<QuickPageContent> = {
  // A picture that the cue has kept goes in as `own`, which renderQuickPage prefers to the
  // library's record under `imageId`.
  draw: (stage, frame, { picture }) => renderQuickPage(stage, frame, picture),
  label: ({ label, title }) => label || title || t('临时页'),
  words: ({ title, text }) => ({ title, text, next: '' }),
  async check({ state: { imageId }, file }) {
    // A page of text alone needs no file, so it passes at once.
    if (!imageId) return
    const picture = await readMediaFile(imageId, file)
    if (!picture) throw new Error(t('临时页的图片无法读取。'))
    await checkPicture(picture)
  },
  // Without a picture `imageId` is undefined, which equals no key, so no record matters to the
  // cue.
  standsOn: ({ state }, space, key) => space === 'mediaFiles' && key === state.imageId,
}
