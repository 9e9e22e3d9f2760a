// The menu of the hymn library's rarer actions. It presses controls that the page has already.
import { t } from '../i18n.ts'
import { anchorCommandPopover, button, element, iconButton } from '../ui-actions.ts'

/** The library's menu in the host; its entries press the import control and follow the template link. */
export function renderHymnLibraryMenu(host: HTMLElement, importControl: HTMLElement, templateLink: HTMLElement): void {
  const opener = iconButton(t('更多操作'), 'more')
  opener.ariaLabel = t('更多诗歌资料操作')
  opener.ariaHasPopup = 'menu'

  const menu = element('div')
  menu.role = 'menu'
  menu.ariaLabel = t('更多操作')
  const entry = (target: HTMLElement) => {
    const item = button('', () => {
      menu.hidePopover()
      opener.focus({ preventScroll: true })
      target.click()
    })
    item.role = 'menuitem'
    return item
  }
  const importEntry = entry(importControl)
  const templateEntry = entry(templateLink)
  templateEntry.textContent = t('下载导入模板')
  menu.append(importEntry, templateEntry)

  const follow = () => {
    importEntry.disabled = importControl.matches(':disabled')
    importEntry.textContent = 'bookImport' in importControl.dataset ? t('导入到此诗集…') : t('导入 Excel 诗歌资料')
  }
  follow()
  new MutationObserver(follow).observe(importControl, { attributeFilter: ['disabled', 'data-book-import'] })
  host.append(opener, menu)
  anchorCommandPopover(opener, menu, { align: 'end', menu: true, takesFocus: true, preferAbove: true })
}
