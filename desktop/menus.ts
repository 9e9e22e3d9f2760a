// The program's own menus. Electron's would bring keys along that close the console, reload it or hide every screen.
import type { Host } from './host.ts'
import type { ClickedText, MenuItem } from './shell/api.ts'

const separator: MenuItem = { type: 'separator' }

function editItems({ text }: Host, can: Partial<ClickedText['editFlags']> = {}): MenuItem[] {
  return [
    { role: 'cut', label: text('剪切'), enabled: can.canCut ?? true },
    { role: 'copy', label: text('复制'), enabled: can.canCopy ?? true },
    { role: 'paste', label: text('粘贴'), enabled: can.canPaste ?? true },
    { role: 'selectAll', label: text('全选'), enabled: can.canSelectAll ?? true },
  ]
}

/** Only macOS has a menu bar, and without it copying would have no keys there. Nothing in it ends a service by key. */
export function showMenuBar(host: Host): void {
  const { Menu, app } = host.shell
  if (!Menu || process.platform !== 'darwin') return
  const { text } = host
  const program: MenuItem[] = [
    { role: 'about', label: text('关于岚光投影') },
    separator,
    { label: text('退出岚光投影'), click: () => app.quit() },
  ]
  const edit: MenuItem[] = [
    { role: 'undo', label: text('撤销') },
    { role: 'redo', label: text('重做') },
    separator,
    ...editItems(host),
  ]
  const items = [
    { label: text('岚光投影'), submenu: program },
    { label: text('编辑'), submenu: edit },
  ]
  Menu.setApplicationMenu(Menu.buildFromTemplate(items))
}

/** What a right click offers in a text field and on selected text. */
export function showTextMenu(host: Host, { isEditable, selectionText, editFlags }: ClickedText): void {
  if (!isEditable && !selectionText) return
  host.shell.Menu?.buildFromTemplate(editItems(host, editFlags)).popup()
}
