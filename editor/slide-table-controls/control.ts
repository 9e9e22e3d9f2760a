// A part of the table controls. It keeps no copy of the table: each sync reads the selected one anew.
export interface TableControl {
  element: HTMLElement
  sync(): void
}
