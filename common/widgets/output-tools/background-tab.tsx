// What lies behind the captions on broadcast screens.
import { Button, ColorPicker, Input } from 'antd'
import type { CSSProperties, RefObject } from 'react'
import { t } from '../../i18n.ts'
import { isHexColor } from '../../ui-actions.ts'
import { popupContainer } from '../native.ts'
import type { BackgroundMode, BroadcastBackground } from './props.ts'
import { Segmented } from './segmented.tsx'

const modes: readonly { value: BackgroundMode; label: string }[] = [
  { value: 'black', label: '黑底' },
  { value: 'green', label: '绿幕' },
  { value: 'custom', label: '自定义底色' },
  { value: 'transparent', label: '透明窗口' },
]

/**
 * The tab keeps no state of its own. The form holds the draft and the open picker, since it checks
 * the colour on saving and closes the picker on Escape.
 */
interface BackgroundTabProps {
  draft: BroadcastBackground
  /** Shown while the typed colour is none. */
  initialColor: string
  /**
   * Set by a refused save, not while typing, so a half-typed colour isn't marked at once.
   */
  isRefused: boolean
  isPicking: boolean
  /**
   * Lets the form put the focus back on the picker's button after Escape.
   */
  button: RefObject<HTMLButtonElement | null>
  onPicking(isPicking: boolean): void
  onChange(value: BroadcastBackground): void
}

/**
 * Each control hands back the whole background with one property changed, so a colour survives a
 * visit to another mode. The picker's value is cut to `#` and six digits, the form that fits the
 * text field's limit of 7 characters.
 */
export function BackgroundTab(props: BackgroundTabProps) {
  const { draft, initialColor, isRefused, isPicking, button, onPicking, onChange } = props
  // The picker and its swatch need a complete colour, the text field shows what is typed. With
  // `#12` in the field, the swatch paints `initialColor` until the colour is whole.
  const color = isHexColor(draft.color) ? draft.color : initialColor
  const paint: CSSProperties = { backgroundColor: color }
  return (
    <>
      <div className="field">
        <span id="output-broadcast-mode-label">{t('背景模式')}</span>
        <Segmented
          id="output-broadcast-mode"
          options={modes}
          value={draft.mode}
          onChange={mode => onChange({ ...draft, mode })}
        />
        <small>{t(draft.mode === 'transparent' ? '透明窗口需要支持透明度的窗口采集。' : '仅影响直播字幕屏。')}</small>
      </div>
      {draft.mode === 'custom' && (
        <div className="field">
          <label htmlFor="output-broadcast-color">{t('自定义底色')}</label>
          <span className="output-tools-color">
            <ColorPicker
              value={color}
              open={isPicking}
              disabledAlpha
              disabledFormat
              format="hex"
              getPopupContainer={popupContainer}
              onOpenChange={onPicking}
              onChange={picked => onChange({ ...draft, color: picked.toHexString().slice(0, 7) })}
            >
              <Button ref={button} icon={<span className="text-color-swatch" style={paint} />}>
                {t('选择颜色')}
              </Button>
            </ColorPicker>
            <Input
              id="output-broadcast-color"
              maxLength={7}
              value={draft.color}
              status={isRefused ? 'error' : undefined}
              aria-invalid={isRefused}
              onChange={event => onChange({ ...draft, color: event.target.value })}
            />
          </span>
        </div>
      )}
    </>
  )
}
