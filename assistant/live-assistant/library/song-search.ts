// Finds songs for the library while their name is typed.

import { hymnFormats } from '../../../common/flow-records.ts'
import type { HymnFormat } from '../../../common/frames/hymn.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { selectOf } from '../../../common/ui-actions.ts'
import type { AssistantOptions, HymnCue } from '../options.ts'

const delayMs = 180
const mostSongs = 60

interface SongSearchOptions {
  field: HTMLInputElement
  searchHymns: AssistantOptions['searchHymns']
  show(songs: readonly HymnCue[], note: string): void
  /** In place of the songs. */
  report(text: string): void
}

/** Begins at once. Answers the choice between lyrics and scores. */
export function searchSongs({ field, searchHymns, show, report }: SongSearchOptions): HTMLSelectElement {
  const formats = Object.entries(hymnFormats).map(([format, label]) => [format, t(label)])
  const format = selectOf(Object.fromEntries(formats))
  format.ariaLabel = t('诗歌类型')
  format.dataset.compactSelect = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Grows with every change: what an older search still finds is not shown any more. */
  let latest = 0

  async function search(own: number): Promise<void> {
    const isLatest = () => own === latest && field.isConnected
    try {
      const songs = await searchHymns(field.value.trim(), format.value as HymnFormat, mostSongs + 1)
      const note = songs.length > mostSongs ? t('请输入首号或名称缩小范围。') : ''
      if (isLatest()) show(songs.slice(0, mostSongs), note)
    } catch (error) {
      if (isLatest()) report(interfaceErrorMessage(error))
    }
  }

  function searchAgain(delay: number): void {
    latest += 1
    report(t('正在读取…'))
    clearTimeout(timer)
    timer = setTimeout(search, delay, latest)
  }

  field.addEventListener('input', () => searchAgain(delayMs))
  format.addEventListener('change', () => searchAgain(delayMs))
  searchAgain(0)
  return format
}
