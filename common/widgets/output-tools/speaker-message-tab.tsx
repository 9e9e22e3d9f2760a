// The message that only speaker displays show.
import { Input } from 'antd'
import { t } from '../../i18n.ts'

/**
 * Counts UTF-16 units, as both `length` and the text area's `maxLength` do, so most emoji take two
 * or more of the 500.
 */
const messageLimit = 500

/**
 * Keeps no text of its own: each edit goes to the caller, who must pass it back.
 */
export function SpeakerMessageTab({ draft, onChange }: { draft: string; onChange(value: string): void }) {
  return (
    <div className="field">
      <span className="output-tools-caption">
        <label htmlFor="output-stage-message">{t('提示内容')}</label>
        <span>{`${draft.length} / ${messageLimit}`}</span>
      </span>
      <Input.TextArea
        id="output-stage-message"
        rows={3}
        maxLength={messageLimit}
        value={draft}
        onChange={event => onChange(event.target.value)}
      />
      <small>{t('仅舞台提示屏可见。')}</small>
    </div>
  )
}
