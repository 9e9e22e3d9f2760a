// What the private origin serves: one list, read by the router, the page build and the tests.
// A path that is not on it is never served, whatever lies in the application directory.

/** Served page modules: the file is `<name>.js`. What an area adds stands with the area. */
export const pageModules: Record<string, string> = {
  app: 'console/app.ts',
  i18n: 'common/i18n.ts',
  'i18n-messages': 'common/i18n-messages.ts',
  signals: 'common/signals.ts',
  storage: 'common/storage.ts',
  'ui-actions': 'common/ui-actions.ts',
  widgets: 'common/widgets/index.ts',
  'editor-guard': 'common/editor-guard.ts',
  'projection-text-style': 'common/projection-text-style.ts',
  'stage-patterns': 'common/stage-patterns.ts',
  'slide-fonts': 'common/slide-fonts.ts',

  projection: 'output/projection.ts',
  'output-extras': 'output/output-extras.ts',

  scripture: 'scripture/scripture.ts',
  'bible-editions': 'scripture/bible-editions.ts',
  'bible-versions': 'scripture/bible-versions.ts',
  'i18n-book-names': 'scripture/i18n-book-names.ts',

  hymns: 'hymns/library.ts',
  'hymn-live': 'hymns/hymn-live.ts',
  'hymn-pdf': 'hymns/hymn-pdf.ts',
  'bundles/hymn-excel': 'hymns/hymn-excel.ts',

  media: 'media/clips.ts',

  countdown: 'media/countdown.ts',

  reminders: 'media/reminders.ts',
  'reminders-schedule': 'media/reminders-schedule.ts',

  'slide-objects': 'slides/slide-objects.ts',
  'slide-geometry': 'slides/slide-geometry.ts',
  'slide-groups': 'slides/slide-groups.ts',
  'slide-style': 'slides/slide-style.ts',
  'slide-data-objects': 'slides/slide-data-objects.ts',
  'slide-pptx-chart': 'slides/slide-pptx-chart.ts',
  'slide-background-gradient': 'slides/slide-background-gradient.ts',
  'slide-text': 'slides/slide-text.ts',
  'slide-animation': 'slides/slide-animation.ts',
  'slide-template-catalog': 'slides/slide-template-catalog.ts',
  'slide-background-catalog': 'slides/slide-background-catalog.ts',
  'slide-motion': 'slides/slide-motion.ts',
  'slide-shapes': 'slides/slide-shapes.ts',
  'sermon-outline': 'slides/sermon-outline.ts',

  presentations: 'presentations/pages.ts',
  'bundles/archive': 'presentations/archive.ts',
  // Documents and spreadsheets are both ZIP archives.
  'bundles/fflate': 'node_modules/fflate/esm/browser.js',
  'bundles/presentation-package': 'presentations/presentation-package.ts',

  'presentation-import': 'presentations/presentation-import.ts',
  'pdf-elements': 'presentations/pdf-elements.ts',
  'bundles/pptx-import': 'presentations/pptx-import.ts',
  'bundles/picture-effects': 'presentations/picture-effects.ts',

  stage: 'stage/stage.ts',

  'slide-editor': 'editor/slide-editor.ts',
  'slide-animation-panel': 'editor/slide-animation-panel.ts',
  'slide-format-toolbar': 'editor/slide-format-toolbar.ts',
  'slide-object-style': 'editor/slide-object-style.ts',
  'slide-shape-library': 'editor/slide-shape-library.ts',
  'slide-table-controls': 'editor/slide-table-controls.ts',

  'live-assistant': 'assistant/live-assistant.ts',

  'account-ui': 'account/account-ui.ts',
  'file-library': 'account/file-library.ts',
  'presentation-cloud': 'account/slide-cloud.ts',
  support: 'account/support.ts',
  'support-editor': 'account/support-editor.ts',
}

/**
 * Sources that several served files need. Each lies in one of them, which exports it whole, and everybody else loads
 * that file.
 */
export const carriedSources: Record<string, string> = {
  'assistant/options.ts': 'live-assistant',
  'common/storage-types.ts': 'storage',
  'common/frames/live-state.ts': 'storage',
  'common/frames/stored.ts': 'storage',
  'common/deck-records.ts': 'presentations',
  'common/same-json.ts': 'ui-actions',
  'common/service-day.ts': 'ui-actions',
  'common/unchecked.ts': 'ui-actions',
  'common/widgets/native.ts': 'widgets',
  'hymns/lyric-elements.ts': 'stage',
  'hymns/lyrics.ts': 'stage',
  'hymns/records.ts': 'stage',
  'hymns/same-song.ts': 'stage',
  'hymns/scores.ts': 'stage',
  'hymns/section-notes.ts': 'hymn-live',
  'scripture/panel-state.ts': 'stage',
  'scripture/verse-elements.ts': 'stage',
  'output/messages.ts': 'output-extras',
  'presentations/web-address.ts': 'presentations',
  'slides/document-rules.ts': 'slide-groups',
  'slides/sermon-outline/counts.ts': 'sermon-outline',
  'slides/slide-animation/timeline.ts': 'slide-animation',
  'slides/slide-pptx-chart/chart-xml.ts': 'slide-pptx-chart',
}

/** Bundles that load the component kit, served as `bundles/<name>.js`. */
export const kitBundles: Record<string, string> = {
  'range-select': 'common/widgets/kit.ts',
  'desktop-auth': 'account/desktop-auth.tsx',
}

/** React and the kit, loaded once for all bundles. */
export const kitFile = 'bundles/kit.js'

/** The bundler's own helpers, shared by the files that need them. */
const runtimeFile = 'rolldown-runtime.js'

const pages = ['index.html', 'rooms.html', 'projection.html', 'reminder.html']
const styles = ['styles.css', 'rooms.css', 'appearance.css']

const templates = [
  'meeting',
  'spring',
  'lantern',
  'dragon-boat',
  'moon',
  'autumn',
  'mist',
  'gathering',
  'family',
  'violet',
]
const backgrounds = ['blue-hour', 'alpine', 'coast', 'bamboo', 'twilight', 'candles', 'silk']

/** Files that are served as they lie in the project. */
export const shippedFiles = [
  'data/cuvs.txt',
  'data/cuvt.txt',
  'data/nkrv.txt',
  'data/niv.txt',
  'data/hymn-lyrics.json',
  'hymn-oss.json',
  'assets/hymn-import.xlsx',
  ...templates.map(name => `assets/templates/${name}.jpg`),
  ...backgrounds.map(name => `assets/backgrounds/${name}.jpg`),
  'assets/brand-mark.png',
  'assets/fonts/NotoSansSC.woff2',
]

/** Files that are served from another place than they lie in. */
export const movedFiles: Record<string, string> = { 'auth-venue-photo.jpg': 'assets/auth-venue-photo.jpg' }

const appFiles: ReadonlySet<string> = new Set([
  ...pages,
  ...styles,
  ...Object.keys(pageModules).map(name => `${name}.js`),
  ...Object.keys(kitBundles).map(name => `bundles/${name}.js`),
  kitFile,
  runtimeFile,
  ...shippedFiles,
  ...Object.keys(movedFiles),
])

/** The PDF renderer: its module and workers, two decoders for scans, and whatever lies directly in its folders for fonts. */
const pdfRendererFile =
  /^pdfjs\/(?:pdf(?:\.worker|\.renderer)?\.mjs|wasm\/(?:jbig2|openjpeg)_nowasm_fallback\.js|(?:cmaps|standard_fonts)\/[\w.-]+)$/

/** A script lies beside the map that leads from it to its sources. */
export function isServedFile(path: string): boolean {
  return appFiles.has(path.replace(/\.js\.map$/, '.js')) || pdfRendererFile.test(path)
}
