// The form of the output tools page: live notice, speaker message and caption background, each with its own
// tab and save button.
import { Button } from 'antd'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { interfaceErrorMessage, t } from '../i18n.ts'
import { isDialogOpen, isHexColor, moveInGrid } from '../ui-actions.ts'
import { BackgroundTab } from './output-tools/background-tab.tsx'
import { NoticeTab } from './output-tools/notice-tab.tsx'
import type { MountOutputTools, OutputDraft, OutputToolsProps } from './output-tools/props.ts'
import { SpeakerMessageTab } from './output-tools/speaker-message-tab.tsx'
import { controlIcon, mountWidget } from './roots.tsx'

/**
 * One key names a tab, its part of the draft and the section given to `onSave`. The compiler
 * demands an entry in `actions` for a new key, but doesn't notice one that is missing from `tabs`.
 */
type Section = keyof OutputDraft

const tabs: readonly { key: Section; label: string }[] = [
  { key: 'notice', label: '现场通知' },
  { key: 'speakerMessage', label: '舞台提示' },
  { key: 'background', label: '字幕背景' },
]

/**
 * Holds the drafts of all three sections, so a change of tab loses nothing, while a save sends
 * only the section in view. `initial` is read at the first render alone: later props move
 * `notice`, and with it the button and the tag, but never the draft.
 */
function OutputToolsForm(props: OutputToolsProps) {
  const { initial, notice, singleLineNotice, onSave, onHide, onClose } = props
  const [section, setSection] = useState<Section>('notice')
  const [draft, setDraft] = useState(initial)
  const [isPickingColor, setPickingColor] = useState(false)
  const [isColorRefused, setColorRefused] = useState(false)
  const colorButton = useRef<HTMLButtonElement>(null)
  const status = useRef<HTMLParagraphElement>(null)

  // The shortcut that shows and hides the notice writes into this line as well, so it isn't rendered.
  const report = (message = '', isError = false) => {
    if (!status.current) return
    status.current.textContent = message
    status.current.toggleAttribute('data-error', isError)
  }
  // An action returns its message when it succeeds and throws when it fails. The draft isn't
  // touched in either case, so a failed save can be repeated.
  const attempt = (action: () => string) => {
    try {
      report(action())
    } catch (error) {
      report(interfaceErrorMessage(error), true)
    }
  }
  // Replaces whole sections and keeps the others. Any edit also takes back the last message and
  // the refusal of a colour, as both speak of the former draft.
  const change = (changes: Partial<OutputDraft>) => {
    setDraft(current => ({ ...current, ...changes }))
    setColorRefused(false)
    report()
  }

  const isLive = notice.visible && notice.text !== ''
  // Compared and saved in this form: a draft of nothing but spaces counts as empty.
  const noticeText = singleLineNotice(draft.notice.text).trim()
  // With a text in the draft the button updates a live notice and shows one that is hidden. With
  // an empty draft it clears a stored text, whether that is visible or not. With neither, it keeps
  // the words for showing but is disabled through `isIdle`.
  const noticeAction = noticeText ? (isLive ? '更新通知' : '显示通知') : notice.text ? '清空通知' : '显示通知'
  const actions: Record<Section, string> = { notice: noticeAction, speakerMessage: '保存提示', background: '保存背景' }
  const isIdle = section === 'notice' && !noticeText && !notice.text

  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (isIdle) return
    // Only the custom mode shows the colour field, so only there is the colour checked. `#12345`
    // stops here, before `onSave`, and marks the field until the next change.
    if (section === 'background' && draft.background.mode === 'custom' && !isHexColor(draft.background.color)) {
      setColorRefused(true)
      report(t('请输入六位十六进制颜色，例如 #123456。'), true)
      return
    }
    // The notice goes out as one trimmed line; the other sections go as they stand in the draft.
    attempt(() =>
      section === 'notice' ? onSave(section, { ...draft.notice, text: noticeText }) : onSave(section, draft[section]),
    )
  }
  // A click beside the controls takes the focus out of the page, but not the keys.
  useEffect(() => {
    const leave = (event: KeyboardEvent) => {
      // Escape that ends an input method's composition, that another listener has used already, or
      // that belongs to an open dialog must not close the page as well.
      if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || isDialogOpen()) return
      event.preventDefault()
      // One step at a time: the first Escape closes the picker and returns the focus to its
      // button, the next one leaves the page.
      if (isPickingColor) {
        setPickingColor(false)
        colorButton.current?.focus()
      } else {
        onClose()
      }
    }
    document.addEventListener('keydown', leave)
    return () => document.removeEventListener('keydown', leave)
  })

  // `isPickingColor` outlives the background tab, so it is reset here: otherwise the picker would
  // be open again on the way back, and Escape elsewhere would first close a picker that nobody
  // sees. The message goes too, as it belongs to the section being left.
  const choose = (key: Section) => {
    setSection(key)
    setPickingColor(false)
    report()
  }
  // The same buttons and status line stand under the preview for the notice and under the fields
  // for the other sections. Just one of the two places is rendered at a time, so the `status` ref
  // has one owner.
  const buttons = (
    <div className="output-tools-actions">
      <Button
        id="output-tools-save"
        type="primary"
        htmlType="submit"
        disabled={isIdle}
        // The second half of a double click on the button beside it, whose place it takes, would bring the notice back.
        onClick={event => event.detail > 1 && event.preventDefault()}
      >
        {t(actions[section])}
      </Button>
      {section === 'notice' && isLive && (
        <Button id="output-notice-hide" onClick={() => attempt(onHide)}>
          {t('关闭通知')}
        </Button>
      )}
      <p id="output-tools-feedback" role="status" ref={status} />
    </div>
  )
  return (
    <form id="output-tools-form" noValidate onSubmit={submit}>
      <header className="slide-workspace-header">
        <Button type="text" icon={controlIcon('back')} onClick={onClose}>
          {t('返回操作台')}
        </Button>
        <h1 id="output-tools-title" tabIndex={-1}>
          {t('现场输出')}
        </h1>
        <div
          className="segmented"
          role="tablist"
          aria-labelledby="output-tools-title"
          onKeyDown={event => moveInGrid(event.nativeEvent, [...event.currentTarget.querySelectorAll('button')])}
        >
          {tabs.map(({ key, label }) => (
            <button key={key} type="button" role="tab" aria-selected={key === section} onClick={() => choose(key)}>
              {t(label)}
            </button>
          ))}
        </div>
      </header>
      {section === 'notice' ? (
        <NoticeTab
          {...props}
          isLive={isLive}
          draft={draft.notice}
          actions={buttons}
          onChange={value => change({ notice: value })}
        />
      ) : (
        <div className="output-tools-fields">
          {section === 'speakerMessage' ? (
            <SpeakerMessageTab draft={draft.speakerMessage} onChange={value => change({ speakerMessage: value })} />
          ) : (
            <BackgroundTab
              draft={draft.background}
              initialColor={initial.background.color}
              isRefused={isColorRefused}
              isPicking={isPickingColor}
              button={colorButton}
              onPicking={setPickingColor}
              onChange={value => change({ background: value })}
            />
          )}
          {buttons}
        </div>
      )}
    </form>
  )
}

/**
 * The returned operation renders the form, or nothing when there are no props. The key decides
 * about the draft: with the same key a new call keeps it, with another key React builds the form
 * anew from `initial`.
 */
export const mountOutputTools: MountOutputTools = host => {
  const render = mountWidget(host, null)
  return (key, props) => render(props && <OutputToolsForm key={key} {...props} />)
}
