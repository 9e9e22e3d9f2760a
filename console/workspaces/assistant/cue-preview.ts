// Draws a cue of the assistant as the screens would show it.

import type { CueContent, CueKind } from '../../../common/flow-records.ts'
import type { Frame } from '../../../common/frames/live-state.ts'
import { t } from '../../../common/i18n.ts'
import { type AssetReference, storage } from '../../../common/storage.ts'
import { element, fillStage } from '../../../common/ui-actions.ts'
import { scriptureComparisonFor, scriptureDisplay } from '../../../scripture/console.ts'
import { drawFrame, fitStage, standsOn } from '../../../stage/stage.ts'
import { currentCue } from './current-cue.ts'
import { countdownOnScreens, songOnScreens } from './play.ts'

interface Still {
  frame: Frame
  /** What the cue has kept of its picture. */
  picture?: AssetReference
}

/** The cue on the screens, where nothing plays yet. */
function stillOf(cue: CueContent): Still {
  switch (cue.kind) {
    case 'presentation':
      return { frame: cue.state }
    case 'quick-page':
      return { frame: { ...cue.state, kind: 'quick-page' }, picture: cue.file }
    case 'video':
    case 'audio':
      return { frame: { kind: 'video', mediaId: cue.mediaId, title: cue.title, playing: false, time: 0 } }
    case 'countdown':
      return { frame: countdownOnScreens(cue.task), picture: cue.task.wallpaper }
    case 'hymn':
      return { frame: songOnScreens(cue) }
    case 'scripture': {
      const comparison = scriptureComparisonFor(cue.state.groups ?? [], cue.state)
      return { frame: { kind: 'scripture', ...cue.state, ...scriptureDisplay(), ...comparison } }
    }
  }
}

/** What can't be shown says so on the stage, but for these. */
const failures: Partial<Record<CueKind, string>> = {
  presentation: '无法预览这项内容。',
  'quick-page': '临时页的图片无法读取。',
}

/** What the previews show that may still be seen. */
const previews = new Map<HTMLElement, CueContent>()

/** A song or a page can be edited while it is previewed. */
export function followEdits(): void {
  storage.onChange((space, key) => {
    for (const [stage, cue] of previews) {
      if (!stage.isConnected) previews.delete(stage)
      // In a later task: whoever has written the record first updates its own state.
      else if (standsOn(cue, space, key)) setTimeout(() => drawCue(cue, stage).catch(() => {}))
    }
  })
}

export async function previewCue(cue: CueContent, stage: HTMLElement): Promise<void> {
  previews.set(stage, cue)
  await drawCue(cue, stage)
}

async function drawCue(cue: CueContent, stage: HTMLElement): Promise<void> {
  const current = await currentCue(cue)
  const { kind, title } = current
  if (kind === 'audio') {
    fillStage(stage, element('p', 'assistant-audio-caption', title))
    return
  }
  const { frame, picture } = stillOf(current)
  // A page is as sharp as on the screens: it can be opened large.
  const isDrawn = await drawFrame(stage, frame, { preview: kind !== 'presentation', muted: true, picture })
  const failure = failures[kind]
  if (!isDrawn && failure) throw new Error(t(failure))
  const canvas = stage.querySelector('canvas')
  if (canvas?.width && canvas.height) {
    stage.style.setProperty('--cue-preview-ratio', String(canvas.width / canvas.height))
  }
  fitStage(stage)
}
