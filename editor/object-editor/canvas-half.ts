// Selecting, moving, resizing, writing and arranging objects on the canvas.

import { later, type ObjectCanvas, type ObjectEditing } from '../types.ts'

export function createObjectCanvas(_editing: ObjectEditing): ObjectCanvas {
  return {
    load: later,
    current: later,
    select: later,
    clear: later,
    add: later,
    editText: later,
    readTable: () => ({}),
    mutateTable: () => false,
    copyToClipboard: later,
    paste: later,
    canPaste: () => false,
    showMenu: later,
    hasTextSelection: () => false,
    textStyle: later,
    updateStyle: () => false,
    updateStyles: () => false,
    setLayerSelection: later,
    notify: later,
    position: later,
    announce: later,
    finishInline: later,
    rememberTextSelection: later,
    setTableSelection: later,
    remove: later,
    reorder: later,
    toggleLock: later,
    copy: later,
    openMenu: later,
    closeMenu: later,
  }
}
