// Draws the page of cloud files as its state says: head, kinds and space, the list or what stands in its place,
// and the foot with what can be done.
import type { CloudFileList } from '../../common/account-records.ts'
import { t } from '../../common/i18n.ts'
import { $, actionIcon, type FeedbackState, renderIcon, setFeedbackState } from '../../common/ui-actions.ts'
import { type FilePage, findFiles, fitsInput, formatSize, sortFiles } from './files.ts'
import type { FileRows } from './rows.ts'
import type { LibraryState } from './state.ts'

export interface LibraryView {
  /** After every change of the state. */
  draw(): void
  showStatus(text?: string, state?: FeedbackState): void
  readonly page: FilePage
}

interface Vacancy {
  icon: string
  title: string
  detail?: string
  action?: string
}

const mebibyte = 1024 * 1024

/** What is said in place of the list. */
function vacancyOf({ loadError, list, search, type, target }: LibraryState): Vacancy {
  // The order matters: after a failed first load there is an error and no list, and the error has
  // to win over the loading text. Likewise a search or kind is named before the target, since
  // clearing it may bring files back.
  if (loadError) return { icon: 'info', title: '无法打开资料库', detail: loadError, action: '重试' }
  if (!list) return { icon: 'cloud', title: '正在加载资料库…' }
  if (search || type) return { icon: 'search', title: '没有找到匹配的文件。', action: '清除筛选' }
  if (target) return { icon: 'folder', title: '没有适用于此处的云端文件。' }
  return { icon: 'folder', title: '还没有上传文件。', detail: '上传文件后，可在其他设备取用。' }
}

/** Sorts anew only when the list, its order or the input has changed: people type fast. */
function createSorting(state: LibraryState) {
  // Starts empty; as `order` always has a value, the first call is sure to sort.
  let made: unknown[] = []
  let files = sortFiles([], 'latest')
  return () => {
    const { list, order, target } = state
    const needed = [list, order, target]
    // Compared by identity. Search, kind and page are left out, because `findFiles` applies them
    // to the sorted files at each draw.
    if (needed.some((each, index) => each !== made[index])) {
      // Files that don't fit the input are dropped before anything is counted, so the number of
      // files and pages speaks of fitting ones only.
      const fitting = list?.files.filter(file => !target || fitsInput(target.accept, file)) ?? []
      files = sortFiles(fitting, order)
      made = needed
    }
    return files
  }
}

function drawSpace({ quotaMiB, usedBytes, pendingBytes, documentBytes }: CloudFileList): void {
  const limit = quotaMiB * mebibyte
  // Keeps the meter within its end. With a limit of 100 MiB, 90 used and 20 pending, `taken` is
  // 100 MiB and `--used` becomes 90%. If nothing is taken, the share is 0 instead of a division by
  // zero.
  const taken = Math.min(usedBytes + pendingBytes, limit)
  const meter = $<HTMLMeterElement>('#file-library-meter')
  meter.max = limit
  meter.value = taken
  // The pending part is drawn lighter.
  meter.style.setProperty('--used', `${taken ? (Math.min(usedBytes, taken) / taken) * 100 : 0}%`)
  // `readCloudFiles` gives null for anything but a number, so a count of 0 still means that the
  // space is shared.
  const isShared = typeof documentBytes === 'number'
  $('#file-library-space-title').textContent = t(isShared ? '共享云端空间' : '云端空间')
  $('#file-library-used').textContent = t('已用 {0} / {1}', [formatSize(usedBytes), formatSize(limit)])
  $('#file-library-pending').textContent = pendingBytes ? t('待处理 {0}', [formatSize(pendingBytes)]) : ''
}

export function createLibraryView(state: LibraryState, rows: FileRows): LibraryView {
  const panel = $('#cloud-file-library')
  const sorted = createSorting(state)
  // An empty first page, so that `page` can be read before the first draw.
  let page = findFiles([], state)

  // A target turns the page into a chooser: uploading and the sidebar are hidden, and only the
  // title, the search and the space remain to be set.
  function drawHead(): void {
    const isPicking = state.target !== undefined
    panel.dataset.mode = isPicking ? 'pick' : 'browse'
    $('#file-library-title').textContent = t(isPicking ? '从资料库导入' : '资料库')
    $('#file-library-upload').hidden = isPicking || !state.list
    $('#file-library-search-clear').hidden = !state.search
    $('#file-library-sidebar').hidden = isPicking
    for (const button of $('#file-library-types').querySelectorAll('button')) {
      button.ariaPressed = String(button.dataset.type === state.type)
    }
    $('#file-library-space').hidden = !state.list
    if (state.list) drawSpace(state.list)
  }

  function drawList(): void {
    rows.show(page.files, state.selected, state.isBusy)
    const isEmpty = !page.files.length
    $('#file-library-columns').hidden = isEmpty
    const place = $('#file-library-state')
    place.hidden = !isEmpty
    // The rest is only for an empty page; the texts of the last vacancy may stay in the hidden
    // element.
    if (!isEmpty) return
    const { icon, title, detail = '', action = '' } = vacancyOf(state)
    renderIcon(place.querySelector('[data-icon]'), icon)
    place.querySelector('strong')!.textContent = t(title)
    place.querySelector('p')!.textContent = t(detail)
    const button = place.querySelector('button')!
    button.textContent = t(action)
    button.hidden = !action
  }

  function drawPages(): void {
    const { count, page: current, pages } = page
    $('#file-library-pages').hidden = pages === 1
    $('#file-library-count').textContent = t('共 {0} 个文件', [count])
    $<HTMLInputElement>('#file-library-page').value = `${current}`
    const total = $('#file-library-page-count')
    total.textContent = `/ ${pages}`
    // Spoken in full, as the visible text is just a slash and a number.
    total.ariaLabel = t('第 {0} / {1} 页', [current, pages])
  }

  function drawFoot(): void {
    const { selected, target, downloaded, list } = state
    const selection = $('#file-library-selection')
    // Given only when everything fits on one page; with more pages `drawPages` tells the count.
    const count = list && page.pages === 1 ? t('{0} 个文件', [page.count]) : ''
    selection.textContent = selected?.name ?? count
    selection.title = selected?.name ?? ''
    // Stays visible while another file is chosen; `drawControls` merely disables it then.
    $('#file-library-reveal').hidden = !downloaded || target !== undefined
    $('#file-library-delete').hidden = !selected || target !== undefined
    const use = $('#file-library-use')
    use.textContent = t(target ? '导入' : '下载到本机')
    use.classList.toggle('primary', target !== undefined)
    actionIcon(use, target ? 'insertNext' : 'download')
  }

  /** While something runs nothing else can be done; afterwards each control follows its own rule. */
  function drawControls(): void {
    const { isBusy, canLeave, selected, downloaded } = state
    // Keyed by element id. A control without an entry follows `isBusy`, while an entry of false
    // stands, as `??` passes over undefined only. So the way back stays open during a load, which
    // sets `canLeave`.
    const rules: Record<string, boolean> = {
      'file-library-back': isBusy && !canLeave,
      'file-library-previous': isBusy || page.page === 1,
      'file-library-next': isBusy || page.page === page.pages,
      'file-library-reveal': isBusy || selected?.id !== downloaded?.fileId,
      'file-library-delete': isBusy || !selected,
      'file-library-use': isBusy || !selected,
    }
    // Leaves out controls that are not the page's own to rule, above all the cancel button of the
    // transfer, which has to work while everything else is disabled.
    const own = ':is(button, input, select):not(dialog *, #file-library-transfer *, [data-stand-in] *, .kit-popups *)'
    for (const control of panel.querySelectorAll<HTMLButtonElement | HTMLInputElement | HTMLSelectElement>(own)) {
      control.disabled = rules[control.id] ?? isBusy
    }
  }

  return {
    get page() {
      return page
    },
    draw() {
      // The page number may come back smaller: if page 3 was open and 25 files remain, at 20 a
      // page, it becomes 2. Writing it to the state keeps the next step from starting at a page
      // that is gone.
      page = findFiles(sorted(), state)
      state.page = page.page
      // Looked up by id, so the choice survives a list that was read anew and takes the new
      // object, which the rows compare by identity. A file that is deleted, filtered out or on
      // another page is no longer chosen.
      state.selected = page.files.find(({ id }) => id === state.selected?.id)
      drawHead()
      drawList()
      drawPages()
      drawFoot()
      drawControls()
    },
    showStatus: (text = '', feedback = '') => setFeedbackState($('#file-library-status'), text, feedback),
  }
}
