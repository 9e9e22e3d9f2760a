// The fields of the cue editor: a name and a note to the speakers for each section of a song.
import { Button, Input } from 'antd'
import { useState } from 'react'
import { t } from '../i18n.ts'
import { createWidgetRoot, renderNow } from './roots.tsx'

export interface HymnCueProps {
  sections: readonly { label: string; lines: readonly string[]; stageNote?: string }[]
  initialSection: number
  songTitle: string
  onCancel(): void
}

type Section = HymnCueProps['sections'][number]

/** All sections stay in the form, so that it always holds what was typed into any of them. */
function SectionFields({ section, index, isShown }: { section: Section; index: number; isShown: boolean }) {
  const heading = t('第 {0} 段', [index + 1])
  return (
    <fieldset id={`hymn-cue-section-${index}`} aria-label={heading} hidden={!isShown}>
      <h3>{heading}</h3>
      {section.lines.length > 0 && <p className="hymn-cue-words">{section.lines.join('\n')}</p>}
      <label className="field" htmlFor={`hymn-cue-label-${index}`}>
        <span>{t('段名（如主歌1、副歌、桥段）')}</span>
        <Input
          id={`hymn-cue-label-${index}`}
          name={`label-${index}`}
          defaultValue={section.label}
          maxLength={40}
          autoComplete="off"
        />
      </label>
      <label className="field" htmlFor={`hymn-cue-note-${index}`}>
        <span>{t('舞台提示（仅舞台屏显示）')}</span>
        <Input.TextArea
          id={`hymn-cue-note-${index}`}
          name={`note-${index}`}
          defaultValue={section.stageNote ?? ''}
          rows={4}
          maxLength={300}
        />
      </label>
    </fieldset>
  )
}

function HymnCueFields({ sections, initialSection, songTitle, onCancel }: HymnCueProps) {
  const [shown, setShown] = useState(initialSection)
  return (
    <>
      <header className="slide-workspace-header">
        <div>
          <h2 id="hymn-cue-heading">{t('段名与舞台提示')}</h2>
          {songTitle && <small>{songTitle}</small>}
        </div>
        <div className="slide-workspace-actions">
          <Button onClick={onCancel}>{t('取消')}</Button>
          <Button type="primary" htmlType="submit">
            {t('保存到预览')}
          </Button>
        </div>
      </header>
      <div className="hymn-cue-body">
        <nav aria-label={t('选择歌词段落')}>
          {sections.map(({ label }, index) => (
            <Button
              // biome-ignore lint/suspicious/noArrayIndexKey: sections have no name of their own and never move here.
              key={index}
              block
              type="text"
              aria-pressed={index === shown}
              aria-controls={`hymn-cue-section-${index}`}
              onClick={() => setShown(index)}
            >
              {`${t('第 {0} 段', [index + 1])} · ${label}`}
            </Button>
          ))}
        </nav>
        <div>
          {sections.map((section, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: as above.
            <SectionFields key={index} section={section} index={index} isShown={index === shown} />
          ))}
        </div>
      </div>
    </>
  )
}

/** Renders into the host, inside the form that will read the fields; the returned operation removes them. */
export function mountHymnCueFields(host: HTMLElement, props: HymnCueProps): () => void {
  const root = createWidgetRoot(host)
  renderNow(root, <HymnCueFields {...props} />)
  return () => root.unmount()
}
