// The console's line icons: the inner drawing of each, in a box of 24 by 24 units.

/** A line without length is drawn as a dot: one path for all of them, since every shape in the page costs time. */
const dots = (...points: [x: number, y: number][]) =>
  `<path d="${points.map(([x, y]) => `M${x} ${y}h0`).join('')}" stroke-width="2.8"/>`
/**
 * The outline runs from x 4 to x 11.5: down to 14.5, out to the corner at 11.5 18.5, up 13 units
 * to 5.5 and back to its start. `volume` begins its waves at x 15 and `volumeOff` its cross at x
 * 15.5, so the space on the right has to stay free. Since both take the same path, the body
 * doesn't move when one icon replaces the other.
 */
const speaker = '<path d="M4 9.5v5h3l4.5 4v-13l-4.5 4z"/>'
/**
 * Reaches from 3.5 to 20.5 across and from 4.5 to 19.5 down. The icons built on it repeat these
 * numbers in their own lines: `table` draws its rows as `M3.5 9.5h17`, and `panel` its divider as
 * `M14.5 4.5v15`, both exactly from edge to edge. Another size or position here would leave those
 * lines short of the border or sticking out of it.
 */
const frame = '<rect x="3.5" y="4.5" width="17" height="15" rx="2.5"/>'
/**
 * With radius 8.5 around 12 12 it touches 3.5 and 20.5 on both axes. `globe` relies on that: its
 * equator `M3.5 12h17` and its meridians from y 3.5 end on the circle.
 */
const ring = '<circle cx="12" cy="12" r="8.5"/>'
/**
 * Goes down from 4 15.5, along the floor at y 20 and up again to 20 15.5, with corners of radius
 * 2. The arrows of `upload` and `download` share the column x 12 and reach down to y 15.5 and 15,
 * so they stay clear of the floor.
 */
const tray = '<path d="M4 15.5V18a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-2.5"/>'
/**
 * First the hook of the arrow, with its corner at 4 9, then an arc of radius 8 from 4.5 9 to 4 13.
 * These ends are only about 4 units apart, so the flags `1 1` matter: they choose the long way
 * round, clockwise, where `0 1` would draw just a short stroke. The circle's centre falls close to
 * 12 12, which is why the clock hands that `history` adds, bending at 12 12.5, sit in the middle.
 */
const turnBack = '<path d="M4 4.5V9h4.5M4.5 9a8 8 0 1 1-.5 4"/>'

/**
 * Each value is only the inside of an SVG; `iconSVG` adds the element with the stroke and fill
 * that shapes inherit unless they set their own, as `stop` does to be solid. The markup must be
 * well-formed XML: an HTML template forgives an unclosed tag, but the same text as a data URL
 * image would not be drawn. The shared shapes are constants read while this object is built, so
 * they have to stand above it. The keys are plain strings to the compiler, so it doesn't notice a
 * misspelt name.
 */
export const icons: Readonly<Record<string, string>> = {
  edit: '<path d="M4 20l1-4.5L15.5 5A2.5 2.5 0 0 1 19 8.5L8.5 19zM13 7.5l3.5 3.5"/>',
  copy: '<rect x="8.5" y="8.5" width="12" height="12" rx="2.5"/><path d="M5.5 15.5a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2"/>',
  locate: `<circle cx="12" cy="12" r="5.5"/><path d="M12 3.5v3M12 17.5v3M3.5 12h3M17.5 12h3"/>${dots([12, 12])}`,
  close: '<path d="M6 6l12 12M18 6L6 18"/>',
  undo: '<path d="M8.5 5L4 9.5 8.5 14M4 9.5h10.5a5 5 0 0 1 0 10H11"/>',
  redo: '<path d="M15.5 5L20 9.5 15.5 14M20 9.5H9.5a5 5 0 0 0 0 10H13"/>',
  reset: turnBack,
  paste:
    '<path d="M8.5 5.5H7a2 2 0 0 0-2 2v11a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2v-11a2 2 0 0 0-2-2h-1.5"/><rect x="8.5" y="3.5" width="7" height="4" rx="1.5"/><path d="M9 12.5h6M9 16.5h4"/>',
  skipNext: '<path d="M6 5.5l9 6.5-9 6.5zM18.5 5.5v13"/>',
  stop: '<rect x="6" y="6" width="12" height="12" rx="2" fill="currentColor" stroke="none"/>',
  volume: `${speaker}<path d="M15 9a4.5 4.5 0 0 1 0 6M17.5 6.5a8 8 0 0 1 0 11"/>`,
  volumeOff: `${speaker}<path d="M15.5 9.5l5 5M20.5 9.5l-5 5"/>`,
  bell: '<path d="M6 17v-6a6 6 0 0 1 12 0v6M4 17h16M12 3.5V5M10 19.5a2.5 2.5 0 0 0 4 0"/>',
  bolt: '<path d="M13 3.5L5 13.5h6l-1 7 9-10.5h-7z"/>',
  pin: '<path d="M8.5 3.5h7M10 3.5v6L7 13v1.5h10V13l-3-3.5v-6M12 14.5v6"/>',
  liveNotice:
    '<path d="M3.5 10v4H8l9 4.5v-13L8 10zM7.5 14v4a1.5 1.5 0 0 0 1.5 1.5h.5A1.5 1.5 0 0 0 11 18v-2.5M20.5 10.5v3"/>',
  globe: `${ring}<path d="M3.5 12h17M12 3.5c2.5 2.5 3.5 5.5 3.5 8.5s-1 6-3.5 8.5c-2.5-2.5-3.5-5.5-3.5-8.5s1-6 3.5-8.5z"/>`,
  gear: '<circle cx="12" cy="12" r="6"/><circle cx="12" cy="12" r="2"/><path d="M12 3.5V6M12 18v2.5M3.5 12H6M18 12h2.5M6 6l1.5 1.5M16.5 16.5L18 18M18 6l-1.5 1.5M7.5 16.5L6 18"/>',
  screen: '<rect x="3.5" y="4.5" width="17" height="12" rx="2.5"/><path d="M8.5 20h7"/>',
  screenOff:
    '<path d="M9 4.5h9A2.5 2.5 0 0 1 20.5 7v7a2.5 2.5 0 0 1-1.5 2.5M14 16.5H6A2.5 2.5 0 0 1 3.5 14V7A2.5 2.5 0 0 1 4 5.5M8.5 20h7M4 4.5L17.5 18"/>',
  minimize: '<path d="M6 17.5h12"/>',
  fullscreen:
    '<path d="M4 9V6a2 2 0 0 1 2-2h3M15 4h3a2 2 0 0 1 2 2v3M20 15v3a2 2 0 0 1-2 2h-3M9 20H6a2 2 0 0 1-2-2v-3"/>',
  exitFullscreen:
    '<path d="M4 9h3a2 2 0 0 0 2-2V4M15 4v3a2 2 0 0 0 2 2h3M20 15h-3a2 2 0 0 0-2 2v3M9 20v-3a2 2 0 0 0-2-2H4"/>',
  book: '<path d="M12 6.5C9.5 5 6.5 4.5 3.5 4.5v13c3 0 6 .5 8.5 2 2.5-1.5 5.5-2 8.5-2v-13c-3 0-6 .5-8.5 2zM12 6.5v13"/>',
  keyboard: `<rect x="3.5" y="6" width="17" height="12.5" rx="2.5"/>${dots([7.5, 10], [12, 10], [16.5, 10])}<path d="M8 14.5h8"/>`,
  search: '<circle cx="10.5" cy="10.5" r="6.5"/><path d="M15.5 15.5L20 20"/>',
  filter: '<path d="M4 5h16l-6 7.5v7l-4-2.5v-4.5z"/>',
  list: `<path d="M9 6h11M9 12h11M9 18h11"/>${dots([4.5, 6], [4.5, 12], [4.5, 18])}`,
  history: `${turnBack}<path d="M12 8v4.5l3 2"/>`,
  info: `${ring}<path d="M12 11v5.5"/>${dots([12, 7.5])}`,
  help: `${ring}<path d="M9.5 9.5a2.5 2.5 0 1 1 3.5 2.5c-.5.5-1 1-1 1.5"/>${dots([12, 16.5])}`,
  external: '<path d="M14 4h6v6M20 4l-8.5 8.5M10 5H6a2 2 0 0 0-2 2v11a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2v-4"/>',
  trash:
    '<path d="M4 6.5h16M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6 6.5l1 12a2 2 0 0 0 2 2h6a2 2 0 0 0 2-2l1-12M10 11v5M14 11v5"/>',
  send: '<path d="M5.5 4l14.5 7a1 1 0 0 1 0 2L5.5 20A1 1 0 0 1 4 18.5L6.5 12 4 5.5A1 1 0 0 1 5.5 4z" fill="currentColor" stroke="none"/>',
  pause: '<path d="M8.5 6.5v11M15.5 6.5v11" stroke-width="2.75"/>',
  audio: '<path d="M9 17.5v-12l10-2v12"/><circle cx="6.5" cy="17.5" r="2.5"/><circle cx="16.5" cy="15.5" r="2.5"/>',
  skipBack: '<path d="M18 5.5L9 12l9 6.5zM5.5 5.5v13"/>',
  left: '<path d="M14.5 6l-6 6 6 6"/>',
  right: '<path d="M9.5 6l6 6-6 6"/>',
  up: '<path d="M6 14.5l6-6 6 6"/>',
  down: '<path d="M6 9.5l6 6 6-6"/>',
  moveUp: '<path d="M12 19.5v-15M6 10.5l6-6 6 6"/>',
  moveDown: '<path d="M12 4.5v15M6 13.5l6 6 6-6"/>',
  toTop: '<path d="M5 4.5h14M12 20V9M7 13.5l5-5 5 5"/>',
  toBottom: '<path d="M5 19.5h14M12 4v11M7 10.5l5 5 5-5"/>',
  plus: '<path d="M12 5v14M5 12h14"/>',
  minus: '<path d="M5 12h14"/>',
  numberedList: '<path d="M11 6.5h9M11 12h9M11 17.5h9M4.5 5L6 4v5M4 15a1.5 1.5 0 0 1 3 .5c0 1.5-3 2.5-3 4.5h3.5"/>',
  indent: '<path d="M4 5h16M11.5 12H20M4 19h16M4.5 9l3 3-3 3"/>',
  outdent: '<path d="M4 5h16M11.5 12H20M4 19h16M7.5 9l-3 3 3 3"/>',
  check: '<path d="M5 12.5L9.5 17 19 7"/>',
  more: dots([5.5, 12], [12, 12], [18.5, 12]),
  panel: `${frame}<path d="M14.5 4.5v15"/>`,
  sidebar: `${frame}<path d="M9.5 4.5v15"/>`,
  slides: '<path d="M3.5 4.5h17M5 4.5V14a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1V4.5M8 20.5l4-3.5 4 3.5M12 15v2"/>',
  video: `${frame}<path d="M10.5 9l4.5 3-4.5 3z" fill="currentColor"/>`,
  timer: '<circle cx="12" cy="13.5" r="7"/><path d="M12 10v3.5l2.5 1.5M10 3.5h4"/>',
  settings:
    '<path d="M4 7.5h7.5M16.5 7.5H20M4 16.5h3.5M12.5 16.5H20"/><circle cx="14" cy="7.5" r="2.5"/><circle cx="10" cy="16.5" r="2.5"/>',
  account: '<circle cx="12" cy="7.5" r="4"/><path d="M4.5 20c.5-3.5 3.5-5.5 7.5-5.5s7 2 7.5 5.5"/>',
  accountCard:
    '<rect x="3.5" y="5" width="17" height="14" rx="2.5"/><circle cx="9" cy="10" r="2"/><path d="M6 16c.5-1.5 1.5-2 3-2s2.5.5 3 2M15 10h2.5M15 14h2.5"/>',
  signIn: '<path d="M14 4h4a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2h-4M4 12h11M11 7.5l4.5 4.5-4.5 4.5"/>',
  signOut: '<path d="M10 4H6a2 2 0 0 0-2 2v12a2 2 0 0 0 2 2h4M9 12h11M16 7.5l4.5 4.5-4.5 4.5"/>',
  save: '<path d="M6 4h10l4 4v10a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2zM8 4v4.5h6.5V4M7.5 20v-6h9v6"/>',
  lock: '<rect x="5" y="10.5" width="14" height="10" rx="2.5"/><path d="M8 10.5v-3a4 4 0 0 1 8 0v3M12 14.5v2"/>',
  unlock: '<rect x="5" y="10.5" width="14" height="10" rx="2.5"/><path d="M8 10.5v-3A4 4 0 0 1 15.5 6M12 14.5v2"/>',
  cloud: '<path d="M7.5 18.5a4 4 0 0 1-.5-8 5.5 5.5 0 0 1 10.5-.5 4.25 4.25 0 0 1-.5 8.5z"/>',
  upload: `<path d="M12 15.5v-11M7.5 9L12 4.5 16.5 9"/>${tray}`,
  download: `<path d="M12 4v11M7.5 10.5L12 15l4.5-4.5"/>${tray}`,
  folder: '<path d="M3.5 7.5a2 2 0 0 1 2-2h4L12 8h6.5a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2z"/>',
  eye: '<path d="M3.5 12C5.5 8 8.5 6 12 6s6.5 2 8.5 6c-2 4-5 6-8.5 6s-6.5-2-8.5-6z"/><circle cx="12" cy="12" r="2.5"/>',
  back: '<path d="M20 12H4.5M10.5 6l-6 6 6 6"/>',
  insertNext: '<path d="M4 5h16M6 9v4a2.5 2.5 0 0 0 2.5 2.5h11M15.5 11.5l4 4-4 4"/>',
  image: `${frame}<circle cx="8.5" cy="9.5" r="1.5" fill="currentColor" stroke="none"/><path d="M4 17.5l5-4 3 2 4.5-4.5 4 4"/>`,
  crop: '<path d="M7 3.5V15a2 2 0 0 0 2 2h11.5M3.5 7H15a2 2 0 0 1 2 2v11.5"/>',
  table: `${frame}<path d="M3.5 9.5h17M3.5 14.5h17M12 9.5v10"/>`,
  tableStyle: `${frame}<path d="M5 7h14" stroke-width="3"/><path d="M3.5 14h17M12 9v10.5"/>`,
  distributeColumns: '<path d="M4 4.5v15M20 4.5v15M7.5 12h9M10 9.5L7.5 12l2.5 2.5M14 9.5l2.5 2.5-2.5 2.5"/>',
  mergeCells: `${frame}<path d="M12 4.5V8M12 16v3.5M7 9.5L9.5 12 7 14.5M17 9.5L14.5 12l2.5 2.5"/>`,
  splitCells: `${frame}<path d="M12 4.5v15M9 9.5L6.5 12 9 14.5M15 9.5l2.5 2.5-2.5 2.5"/>`,
  fill: '<path d="M9.5 4.5l7.5 7.5-5.5 5.5a2 2 0 0 1-3 0L4 13a2 2 0 0 1 0-2.5L10 5M3.5 12H17M19 15.5c-1 1.5-1.5 2-1.5 3a1.5 1.5 0 0 0 3 0c0-1-.5-1.5-1.5-3z"/>',
  flipHorizontal: '<path d="M12 3.5v17M8.5 7v10h-5zM15.5 7v10h5z"/>',
  flipVertical: '<path d="M3.5 12h17M7 8.5h10v-5zM7 15.5h10v5z"/>',
  chart: '<path d="M4 4v14a2 2 0 0 0 2 2h14M8.5 16v-3.5M13 16V7.5M17.5 16v-6"/>',
  text: '<path d="M5 8V5h14v3M12 5v14M9.5 19h5"/>',
  textFormat: '<path d="M6.5 15.5L12 4l5.5 11.5M8.4 11.5h7M4 20h16"/>',
  bold: '<path d="M7 4.5h6a3.75 3.75 0 0 1 0 7.5H7zM7 12h7a3.75 3.75 0 0 1 0 7.5H7z"/>',
  italic: '<path d="M10.5 4.5h7M6.5 19.5h7M14.5 4.5l-5 15"/>',
  underline: '<path d="M7 4v7a5 5 0 0 0 10 0V4M5.5 20h13"/>',
  alignLeft: '<path d="M4 6h16M4 12h10M4 18h14"/>',
  alignCenter: '<path d="M4 6h16M7 12h10M5 18h14"/>',
  alignRight: '<path d="M4 6h16M10 12h10M6 18h14"/>',
  shape:
    '<path d="M12 3.5l4 6.5H8z"/><circle cx="7" cy="17" r="3.5"/><rect x="13.5" y="13.5" width="7" height="7" rx="1.5"/>',
  rectangle: '<path d="M3.5 6h17v12h-17z"/>',
  roundedRectangle: '<rect x="3.5" y="6" width="17" height="12" rx="4.5"/>',
  ellipse: '<ellipse cx="12" cy="12" rx="8.5" ry="6"/>',
  triangle: '<path d="M12 4.5l8.5 15h-17z"/>',
  diamond: '<path d="M12 3.5l8.5 8.5-8.5 8.5L3.5 12z"/>',
  line: '<path d="M4.5 19.5l15-15"/>',
  viewSplit: `${frame}<path d="M12 4.5v15"/>`,
  star: '<path d="M12 3.5l2.5 5.5 6 .5-4.5 4 1.5 6-5.5-3-5.5 3 1.5-6-4.5-4 6-.5z"/>',
}

/** The icon as a standalone image, or an empty text for a name outside the set. */
export function iconSVG(name: string): string {
  // A plain lookup would also find what objects inherit: `constructor` would put the text of a
  // function into the drawing. The empty text is an answer callers count on: parsed, it has no
  // first child, so `renderIcon` leaves the element's content alone, and as a mask it is falsy, so
  // `actionIcon` returns the button unchanged. A missing data attribute arrives as an empty name
  // and ends here too.
  if (!Object.hasOwn(icons, name)) return ''
  // 24 units are shown on 20 pixels, so a stroke of 1.8 comes out 1.5 pixels wide. The round caps
  // are what makes the lines without length from `dots` visible; with butt caps they would vanish.
  // The namespace is needed where the text is loaded as an image of its own, though the HTML
  // parser would do without it. Inside the page `currentColor` follows the surrounding text, while
  // a separate image can't see the page's colour.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" width="20" height="20" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true" focusable="false">${icons[name]}</svg>`
}
