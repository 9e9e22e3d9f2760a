// The live notice: its text, look and place, beside a preview of the draft.
import { Checkbox, Input, type InputRef, Radio } from 'antd'
import { type ClipboardEvent, type CSSProperties, type ReactNode, useEffect, useRef } from 'react'
import { t } from '../../i18n.ts'
import { sameJson } from '../../same-json.ts'
import { controlIcon } from '../roots.tsx'
import type { LiveNotice, NoticePaletteKey, OutputToolsProps } from './props.ts'
import { Segmented } from './segmented.tsx'

/**
 * The literal types let a chosen value go into the draft's `position` without a cast.
 */
const positions = [
  { value: 'bottom', label: '底部' },
  { value: 'top', label: '顶部' },
] as const

interface PreviewProps extends Pick<OutputToolsProps, 'mountPreview'> {
  /**
   * The notice as it would be shown, trimmed and visible, not the raw text of the field.
   */
  draft: LiveNotice
  /** The screens show just this. */
  isShown: boolean
  children: ReactNode
}

/**
 * React supplies the frame and an empty stage; the view from `mountPreview` draws into them. It is
 * mounted once, given the draft after each render and disposed of with the component. As React has
 * no children in the stage, it leaves the view's content alone.
 */
function NoticeDraftPreview({ mountPreview, draft, isShown, children }: PreviewProps) {
  const frame = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const view = useRef<ReturnType<typeof mountPreview>>(undefined)
  // The operation is another one at every render, the view must stay the same.
  const mount = useRef(mountPreview)
  // Must stand before the effect that renders: effects of a component run in their order, so the
  // view exists when the first draft reaches it. The empty list keeps later renders from mounting
  // a second one.
  useEffect(() => {
    if (!frame.current || !stage.current) return
    const mounted = mount.current(frame.current, stage.current)
    view.current = mounted
    return () => mounted.dispose()
  }, [])
  // Runs after every render, as the draft is a new object each time anyway.
  useEffect(() => view.current?.render(draft))
  return (
    <section className="task-preview" aria-labelledby="notice-draft-title">
      <h2 id="notice-draft-title">{t('投屏预览')}</h2>
      <div className="frame" data-state={isShown ? 'live' : 'ready'} ref={frame}>
        <div className="small-screen">
          <div className="stage is-black" ref={stage} inert />
        </div>
        {!draft.text && (
          <p className="notice-draft-hint" data-position={draft.position}>
            {t('输入通知内容后可预览。')}
          </p>
        )}
      </div>
      {children}
    </section>
  )
}

interface NoticeTabProps extends OutputToolsProps {
  draft: LiveNotice
  /** The stored notice is switched on: the screens show it while they are open. */
  isLive: boolean
  /** Stands under what it sends. */
  actions: ReactNode
  onChange(value: LiveNotice): void
}

/**
 * Edits the draft it is given and reports each change upwards. The stored `notice` serves only for
 * comparison: the preview counts as live when the notice is switched on, the screens are open and
 * the draft equals what is stored.
 */
export function NoticeTab(props: NoticeTabProps) {
  const { draft, notice, isLive, noticeLimit, noticePalettes, singleLineNotice, cutText, mountPreview, onChange } =
    props
  // The draft in the form in which it would be on the screens: `  请移车 ` becomes `请移车`. It is
  // visible even while the stored notice is hidden, so that the preview shows it and a hidden
  // notice never equals it.
  const ready = { ...draft, text: singleLineNotice(draft.text).trim(), visible: true }
  const field = useRef<InputRef>(null)
  const change = (changes: Partial<LiveNotice>) => onChange({ ...draft, ...changes })

  // The browser would drop the line breaks of a pasted text and join its words.
  const paste = (event: ClipboardEvent<HTMLInputElement>) => {
    const pasted = event.clipboardData.getData('text/plain')
    // Beside the usual breaks these are Unicode's next line, line separator and paragraph
    // separator.
    if (!/[\r\n\u0085\u2028\u2029]/.test(pasted)) return
    event.preventDefault()
    const { selectionStart, selectionEnd } = event.currentTarget
    // Without a known selection the text goes to the end of the draft; without a known end nothing
    // is replaced.
    const start = selectionStart ?? draft.text.length
    const end = selectionEnd ?? start
    // The field's `maxLength` doesn't bind a value set by code, so the room is counted here, and
    // selected characters count as free. With a limit of 40, a draft of 38 and a selection from 10
    // to 13, 40 - 38 + 13 - 10 = 5 characters fit.
    const room = Math.max(0, noticeLimit - draft.text.length + end - start)
    // Made into one line first and cut afterwards, since a break of two characters may become a
    // single space and leave room for more.
    const text = cutText(singleLineNotice(pasted), room)
    change({ text: draft.text.slice(0, start) + text + draft.text.slice(end) })
    // The new value reaches the input with React's render, which would leave the caret at the end.
    // A frame later it is put behind the pasted text, unless the focus has moved on: it would be
    // of no use in a field that was left.
    requestAnimationFrame(() => {
      const input = field.current?.input
      if (input && document.activeElement === input) input.setSelectionRange(start + text.length, start + text.length)
    })
  }

  return (
    <div className="task-editor">
      <NoticeDraftPreview
        mountPreview={mountPreview}
        draft={ready}
        isShown={isLive && props.isOpen() && sameJson(ready, notice)}
      >
        {props.actions}
      </NoticeDraftPreview>
      <fieldset aria-label={t('现场通知')}>
        <div className="field">
          <span className="output-tools-caption">
            <label htmlFor="output-notice-text">{t('通知内容')}</label>
            <span className="tag" data-state={isLive && props.isOpen() ? 'live' : undefined}>
              {t(isLive ? '通知显示中' : '通知未显示')}
            </span>
          </span>
          <Input
            id="output-notice-text"
            ref={field}
            maxLength={noticeLimit}
            value={draft.text}
            onChange={event => change({ text: singleLineNotice(event.target.value) })}
            onKeyDown={event => {
              // Enter would submit the form and send the notice to the screens. During composition
              // the key belongs to the input method and is left alone.
              if (event.key === 'Enter' && !event.nativeEvent.isComposing) event.preventDefault()
            }}
            onPaste={paste}
          />
          <small className="output-tools-caption">
            <span>{t('单行显示，超出时滚动。')}</span>
            <span>{`${draft.text.length} / ${noticeLimit}`}</span>
          </small>
        </div>
        <div className="field">
          <span id="output-notice-palette-label">{t('通知配色')}</span>
          <Radio.Group
            id="output-notice-palette"
            aria-labelledby="output-notice-palette-label"
            value={draft.palette}
            onChange={event => change({ palette: event.target.value })}
          >
            {(Object.keys(noticePalettes) as NoticePaletteKey[]).map(key => {
              const { label, background, color } = noticePalettes[key]
              // The sample follows the opacity slider: at 60% it mixes 60% of the palette's
              // background with transparency, while the letters keep their full colour.
              const sample: CSSProperties = {
                color,
                background: `color-mix(in srgb, ${background} ${draft.backgroundOpacity}%, transparent)`,
              }
              return (
                <Radio.Button key={key} value={key}>
                  <span className="notice-palette-sample" style={sample} aria-hidden="true">
                    Aa
                  </span>
                  <span>{t(label)}</span>
                  {key === draft.palette && controlIcon('check', 12)}
                </Radio.Button>
              )
            })}
          </Radio.Group>
        </div>
        <div className="field">
          <span className="output-tools-caption">
            <label htmlFor="output-notice-opacity">{t('底色不透明度')}</label>
            <output htmlFor="output-notice-opacity">{`${draft.backgroundOpacity}%`}</output>
          </span>
          <input
            id="output-notice-opacity"
            type="range"
            min={0}
            max={100}
            step={1}
            value={draft.backgroundOpacity}
            onChange={event => change({ backgroundOpacity: event.target.valueAsNumber })}
          />
        </div>
        <div className="field">
          <span id="output-notice-position-label">{t('显示位置')}</span>
          <Segmented
            id="output-notice-position"
            options={positions}
            value={draft.position}
            onChange={position => change({ position })}
          />
        </div>
        <Checkbox
          id="output-notice-broadcast"
          checked={draft.broadcast}
          onChange={event => change({ broadcast: event.target.checked })}
        >
          {t('同步到直播字幕屏')}
        </Checkbox>
        <p className="output-tools-hint">
          <kbd>Shift + F8</kbd> {t('切换通知显隐。')}
        </p>
      </fieldset>
    </div>
  )
}
