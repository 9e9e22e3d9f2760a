// The console page in which the operator writes the live notice, the speaker message and the caption
// background: its opening, saving and shortcut. The form itself stands on the component kit.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { whenChanged } from '../../common/signals.ts'
import { $, answerKey, cutText, openConsolePage } from '../../common/ui-actions.ts'
import type {
  BroadcastBackground,
  LiveNotice,
  MountOutputTools,
  OutputDraft,
} from '../../common/widgets/output-tools/props.ts'
import { createNoticeView } from './notice.ts'
import {
  backgroundModes,
  broadcastBackground,
  broadcastBackgroundKey,
  followSetting,
  normalizeNotice,
  noticeChanges,
  noticeKey,
  noticeLimit,
  noticePalettes,
  read,
  readNotice,
  readSpeakerMessage,
  save,
  singleLineNotice,
  speakerMessageKey,
} from './settings.ts'

function readDraft(): OutputDraft {
  const stored = read(broadcastBackgroundKey, {}) as Partial<BroadcastBackground>
  return {
    notice: readNotice(),
    speakerMessage: readSpeakerMessage(),
    background: {
      mode: backgroundModes.find(mode => mode === stored.mode) ?? 'black',
      color: broadcastBackground({ mode: 'custom', color: stored.color }),
    },
  }
}

/** Shows or hides the stored notice; without a text there is nothing to show. */
function showNotice(choose: (isVisible: boolean) => boolean): string {
  const notice = readNotice()
  const visible = notice.text !== '' && choose(notice.visible)
  if (notice.text) save(noticeKey, { ...notice, visible })
  return t(visible ? '通知已显示。' : '通知已关闭。')
}

interface ScreensInSight {
  /** The output windows are on the screens. */
  isOpen(): boolean
  /** Keeps what the screens show in an element; answers its end. */
  mirror(stage: HTMLElement): () => void
}

export function setupOutputTools({ isOpen, mirror }: ScreensInSight): void {
  const trigger = $('#output-tools-button')
  const status = $('#output-tools-status')
  const page = $('#output-tools')
  let render: ReturnType<MountOutputTools> | undefined

  let openings = 0
  let draft: OutputDraft | undefined
  let notice = readNotice()
  let closePage = () => {}

  const saveSection = {
    notice(value: LiveNotice) {
      const shown = normalizeNotice({ ...value, visible: true })
      save(noticeKey, shown)
      close()
      return t(shown.text ? '通知已显示。' : '通知已清空。')
    },
    speakerMessage(value: string) {
      save(speakerMessageKey, value.trim())
      return t('舞台提示已保存。')
    },
    background({ mode, color }: BroadcastBackground) {
      // The other modes keep the operator's own colour for later.
      save(broadcastBackgroundKey, { mode, color: broadcastBackground({ mode: 'custom', color }) })
      return t('字幕背景已保存。')
    },
  }
  const renderForm = () => {
    if (!draft) return
    render?.(openings, {
      initial: draft,
      notice,
      noticeLimit,
      noticePalettes,
      singleLineNotice,
      cutText,
      isOpen,
      mountPreview(frame, stage) {
        const view = createNoticeView('audience', frame)
        const endMirror = mirror(stage)
        return {
          render: view.render,
          dispose() {
            endMirror()
            view.dispose()
          },
        }
      },
      onSave: (section, value) => (saveSection[section] as (value: unknown) => string)(value),
      onHide: () => showNotice(() => false),
      onClose: close,
    })
  }
  const close = () => {
    draft = undefined
    closePage()
    render?.()
  }
  const refresh = (value: unknown) => {
    notice = normalizeNotice(value)
    const state = t(notice.visible ? '已开启' : '已关闭')
    status.textContent = state
    trigger.title = `${t('通知')} · ${state}`
    trigger.toggleAttribute('data-notice-active', notice.visible)
    trigger.toggleAttribute('data-unseen', !isOpen())
    renderForm()
  }

  // The next space is meant for what the operator had before, such as the next step, not for the notices again.
  trigger.addEventListener('mousedown', event => event.preventDefault())
  trigger.addEventListener('click', async () => {
    const { mountOutputTools } = await import('../../common/widgets/kit.ts')
    render ??= mountOutputTools(page)
    if (!page.hidden) return
    draft = readDraft()
    notice = draft.notice
    openings += 1
    renderForm()
    closePage = openConsolePage(page, $('#output-tools-title'), trigger)
  })
  answerKey('notice', () => {
    try {
      showNotice(isVisible => !isVisible)
    } catch (error) {
      if (page.hidden) return
      const line = $('#output-tools-feedback')
      line.textContent = interfaceErrorMessage(error)
      line.dataset.error = ''
    }
  })
  noticeChanges.addEventListener('change', event => refresh((event as CustomEvent<unknown>).detail))
  followSetting(noticeKey, refresh)
  whenChanged(isOpen, () => refresh(notice))
  refresh(notice)
}
