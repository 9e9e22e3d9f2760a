// The dialog "我的云端": what the account has in the cloud, or why there is nothing to see.
import type { CloudDocument, SlideCloudList } from '../../common/account-records.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import {
  $,
  actionIcon,
  button,
  element,
  type FeedbackState,
  iconButton,
  replaceRows,
  rescueFocus,
  showFeedback,
} from '../../common/ui-actions.ts'
import { createLocalMark } from './local-mark.ts'

/**
 * Each reason has its heading in `titles`; 'error' also offers a retry and 'signed-out' the way to
 * the sign-in.
 */
type Vacancy = 'loading' | 'empty' | 'signed-out' | 'error'

export interface CloudDialogOptions {
  /** The button that opens the dialog. */
  opener: HTMLElement
  download(copy: CloudDocument): void
  remove(copy: CloudDocument): void
}

export interface CloudDialog {
  isOpen(): boolean
  open(): void
  close(): void
  /** There is no list to show; a failure says why. */
  showVacancy(vacancy: Vacancy, detail?: string): void
  showList(list: SlideCloudList): void
  say(message?: string, state?: FeedbackState): void
  setBusy(isBusy: boolean): void
}

const titles: Record<Vacancy, string> = {
  loading: '正在读取云端文档…',
  empty: '云端还没有文档',
  'signed-out': '登录后查看云端文档',
  error: '无法读取云端文档',
}

/**
 * A megabyte is 1024² bytes here: 1572864 bytes give "1.5 MB", and 0 gives "0.0 MB".
 */
export const formatMegabytes = (bytes: number): string => `${(bytes / 1024 ** 2).toFixed(1)} MB`

/**
 * Empty if the service tells nothing of the storage. A quota of exactly 1024 becomes "1 GB";
 * others stay in MB, such as "512 MB".
 */
function describeSpace({ cloudStorage }: SlideCloudList): string {
  if (!cloudStorage) return ''
  const { usedBytes, quotaMiB } = cloudStorage
  const quota = quotaMiB === 1024 ? '1 GB' : `${quotaMiB} MB`
  return t('共享空间已用 {0} / {1}', [formatMegabytes(usedBytes), quota])
}

export function createCloudDialog({ opener, download, remove }: CloudDialogOptions): CloudDialog {
  const dialog = $<HTMLDialogElement>('#slide-cloud')
  const body = dialog.querySelector('.dialog-body')!
  const close = $('#slide-cloud-close')
  const refresh = $<HTMLButtonElement>('#slide-cloud-refresh')
  const retry = $<HTMLButtonElement>('#slide-cloud-retry')
  const statistics = $('#slide-cloud-statistics')
  const place = $('#slide-cloud-state')
  const list = $('#slide-cloud-list')
  // Made once with the language of that moment. 'h23' counts the hours from 0 to 23, whatever the
  // language's habit.
  const times = new Intl.DateTimeFormat(getLanguage(), { dateStyle: 'medium', timeStyle: 'short', hourCycle: 'h23' })
  /** What had the focus before everything was disabled; rows are made anew, but keep their ids. */
  let focused = ''
  /** The opener is disabled, too: when the dialog closes meanwhile, it can't take the focus back. */
  let isFocusOwed = false
  /** Where the reader was before the list was emptied: several copies in a row are fetched or deleted from there. */
  let scrollTop = 0

  function createRow(copy: CloudDocument, isHere: boolean): HTMLElement {
    const { id, title, pages, bytes, version, updated } = copy
    const row = element('li', 'slide-cloud-copy')
    const text = element('div')
    const name = element('strong', '', title)
    name.title = title
    const details = t('{0} 页 · {1} · 版本 {2}', [pages, formatMegabytes(bytes), version])
    const time = element('small', '', times.format(updated))
    text.append(name, element('small', '', details), time)
    if (isHere) time.append(createLocalMark(id))

    const fetch = actionIcon(
      button(t(isHere ? '下载为本机副本' : '下载到本机'), () => download(copy)),
      'download',
    )
    // The id comes from the copy, not from its position, so `restoreFocus` finds the same command
    // after the rows have been rebuilt.
    fetch.id = `slide-cloud-download-${id}`
    const trash = iconButton(t('删除云端副本'), 'trash', () => remove(copy))
    trash.id = `slide-cloud-delete-${id}`
    trash.classList.add('danger')
    row.append(text, fetch, trash)
    return row
  }

  // With the dialog open, the focus goes to the element with the remembered id, or to the close
  // button if its row has gone. With the dialog closed, the opener gets it if it is owed.
  function restoreFocus(): void {
    if (dialog.open) rescueFocus(document.getElementById(focused), close)
    else if (isFocusOwed) rescueFocus(opener)
  }

  function showVacancy(vacancy: Vacancy, detail = ''): void {
    // Has to be read before the list is emptied, because the shorter body would lose its position.
    scrollTop = body.scrollTop
    // An empty cloud still has its figures and can be read again; the other cases hide both.
    statistics.hidden = refresh.hidden = vacancy !== 'empty'
    // The explanation is shared by all rows and would otherwise outlast the mark it belongs to.
    $('#slide-cloud-tip').hidePopover()
    list.replaceChildren()
    list.hidden = true
    place.hidden = false
    // Only the loading text is a status that screen readers announce; null takes the role away
    // again.
    place.role = vacancy === 'loading' ? 'status' : null
    place.querySelector('strong')!.textContent = t(titles[vacancy])
    const line = place.querySelector('p')!
    // `detail` counts only where the cloud isn't empty; without any text the line is hidden.
    line.textContent = vacancy === 'empty' ? t('可在本机文档的「更多」中上传。') : detail
    line.hidden = !line.textContent
    retry.hidden = vacancy !== 'error'
    $('#slide-cloud-sign-in').hidden = vacancy !== 'signed-out' || !window.subscriptionControl
  }

  close.addEventListener('click', () => dialog.close())

  return {
    isOpen: () => dialog.open,
    open() {
      if (!dialog.open) dialog.showModal()
    },
    close: () => dialog.close(),
    showVacancy,
    showList(answer) {
      const { documents, links } = answer
      // A link names its copy by `cloudId`, so a document whose id is in this set has a copy on
      // this computer.
      const here = new Set(links.map(({ cloudId }) => cloudId))
      $('#slide-cloud-space').textContent = describeSpace(answer)
      $('#slide-cloud-count').textContent = t('{0} 份文档', [documents.length])
      // Space and count are written before this, as they stay visible when there are no documents.
      if (!documents.length) return showVacancy('empty')
      statistics.hidden = refresh.hidden = false
      place.hidden = true
      replaceRows(
        list,
        documents.map(copy => createRow(copy, here.has(copy.id))),
      )
      // Only now, with the rows back in place, is the body long enough to scroll.
      body.scrollTop = scrollTop
    },
    say: (message, state = '') => showFeedback($('#slide-cloud-feedback'), message, state),
    // The call with true has to come before the rows are removed, since it notes which element has
    // the focus. The call with false belongs after the new rows, where that id is looked up.
    setBusy(isBusy) {
      if (isBusy) {
        focused = document.activeElement?.id ?? ''
        // An upload started from a card, with the dialog closed, owes the opener nothing.
        isFocusOwed = dialog.open || document.activeElement === opener
      }
      dialog.ariaBusy = String(isBusy)
      for (const control of [refresh, retry, ...list.querySelectorAll('button')]) control.disabled = isBusy
      // Comes after the loop, as a disabled button can't take the focus.
      if (!isBusy) restoreFocus()
    },
  }
}
