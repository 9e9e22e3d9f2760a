// Draws a cue of the assistant as the screens would show it.

import type { CueContent } from '../../../common/flow-records.ts'
import type { CountdownFrame } from '../../../common/frames/media.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { element, fillStage } from '../../../common/ui-actions.ts'
import { countdownState, releaseCountdown, renderCountdown } from '../../../media/countdown.ts'
import { releaseVideo, renderVideo } from '../../../media/media.ts'
import { releasePresentation, renderPresentation } from '../../../presentations/presentations.ts'
import { panelState, scriptureComparisonFor, scriptureDisplay } from '../../../scripture/console.ts'
import { fitStage, renderHymnStage, renderQuickPage, renderStage } from '../../../stage/stage.ts'
import { currentCue } from './current-cue.ts'
import { songOnScreens } from './play.ts'

async function draw(cue: CueContent, stage: HTMLElement): Promise<void> {
  switch (cue.kind) {
    case 'presentation': {
      if (!(await renderPresentation(stage, cue.state, { preview: false }))) throw new Error(t('无法预览这项内容。'))
      const canvas = stage.querySelector('canvas')
      if (canvas?.width && canvas.height) {
        stage.style.setProperty('--cue-preview-ratio', String(canvas.width / canvas.height))
      }
      return
    }
    case 'quick-page': {
      const file = await storage.files(cue.file)
      const isDrawn = await renderQuickPage(stage, { ...cue.state, kind: 'quick-page' }, file as Blob | undefined)
      if (!isDrawn) throw new Error(t('临时页的图片无法读取。'))
      return
    }
    case 'video': {
      const { mediaId, title } = cue
      const frame = { kind: 'video', mediaId, title, playing: false, time: 0 } as const
      await renderVideo(stage, frame, { preview: true, muted: true })
      return
    }
    case 'audio':
      return fillStage(stage, element('p', 'assistant-audio-caption', cue.title))
    case 'countdown': {
      const frame: CountdownFrame = countdownState(cue.task, { preview: true })
      await renderCountdown(stage, frame, cue.task)
      return
    }
    case 'hymn':
      await renderHymnStage(stage, songOnScreens(cue))
      return
    default: {
      const { groups = [], textZoom, pattern = panelState.preview.pattern } = cue.state
      renderStage(stage, groups, {
        pattern,
        textZoom,
        ...scriptureDisplay(),
        ...scriptureComparisonFor(groups, cue.state),
      })
    }
  }
}

export async function previewCue(cue: CueContent, stage: HTMLElement): Promise<void> {
  await draw(await currentCue(cue), stage)
  fitStage(stage)
}

export function releasePreview(stage: HTMLElement): void {
  releaseVideo(stage)
  releasePresentation(stage)
  releaseCountdown(stage)
}
