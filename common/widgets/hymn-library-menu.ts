// The hymn library's widgets on the component kit.

/** The library's menu in the host; its entries press the import control and follow the template link. */
export function renderHymnLibraryMenu(
  _host: HTMLElement,
  _importControl: HTMLElement,
  _templateLink: HTMLElement,
): void {}
