// The dialog of the lyrics' look: layout, what is shown and colours, with a sample of the previewed screen.
import type { LyricSection, LyricStyle } from '../../common/frames/hymn.ts'
import { t, uiHTML } from '../../common/i18n.ts'
import { mountProjectionTextFields, type ProjectionTextFieldsOptions } from '../../common/projection-text-style.ts'
import { localState } from '../../common/storage.ts'
import { button, element } from '../../common/ui-actions.ts'
import { renderNextCue, renderStanza, textLanguage, writeLyricStyle } from '../lyric-elements.ts'
import { lyricPages, lyricSections, lyricStyle } from '../lyrics.ts'
import { createPresetBar, presetBar } from './appearance-presets.ts'
import type { OpenDialog } from './dialog.ts'
import type { Draft, LyricSong } from './draft.ts'
import { defaultKey, songStyleKey } from './presets.ts'

/**
 * Both texts go into the markup unescaped, so they have to be fixed ones, never words of a song.
 */
const field = (label: string, control: string) => `<label class="field"><span>${label}</span>${control}</label>`

/**
 * `limits` is written out as attributes. With `required`, an emptied or exceeded number keeps the
 * form from being saved.
 */
const number = (name: string, limits: string, unit: string) =>
  `<span class="hymn-amount"><input type="number" name="${name}" ${limits} required><span>${unit}</span></span>`

const check = (name: string, label: string) =>
  `<label class="check"><input type="checkbox" name="${name}"><span>${label}</span></label>`

const percent = 'min="60" max="160" step="1"'
/**
 * Any fraction between the limits is accepted, where the sizes go by whole percents.
 */
const height = 'min="1.2" max="2" step="any"'

/** What speaks of the lines that stand first in their pairs. */
function firstLineTexts({ sections }: LyricSong) {
  const isKorean = ({ lines }: LyricSection) => lines.some((line, at) => at % 2 === 0 && textLanguage(line) === 'ko')
  return lyricSections({ sections }).some(isKorean)
    ? {
        font: '韩文字体',
        size: '韩文字号',
        lineHeight: '韩文行距',
        bilingual: '韩英双语排版',
        hint: '韩文在上，英文在下。每两行同屏，最后单行也会保留。',
      }
    : {
        font: '中文字体',
        size: '中文字号',
        lineHeight: '中文行距',
        bilingual: '中英双语排版',
        hint: '中文在上，英文在下。每两行同屏，最后单行也会保留。',
      }
}

type Texts = ReturnType<typeof firstLineTexts>

/**
 * The bilingual group starts hidden and disabled, and the label, unit and hint of the lines start
 * empty: `refreshBilingual` settles them when the first style is applied.
 */
const layoutPanel = (first: Texts) => `<div id="hymn-layout-panel" role="tabpanel" aria-labelledby="hymn-layout-tab">
  <fieldset id="hymn-text-group">
    <legend>文字</legend>
    <fieldset id="hymn-single-fields" class="hymn-field-grid" aria-label="单语排版">
      ${field('字号比例', number('size', percent, '%'))}${field('行距', number('lineHeight', height, '倍'))}
    </fieldset>
    <fieldset id="hymn-bilingual-fields" class="hymn-field-grid" aria-label="双语排版" hidden disabled>
      ${field(first.font, '<select name="primaryFont" data-compact-select data-font-select></select>')}
      ${field(
        '英文字体',
        `<select name="secondaryFont" data-compact-select><option value="sans-serif">无衬线</option>
          <option value="serif">衬线</option></select>`,
      )}
      ${field(first.size, number('primarySize', percent, '%'))}
      ${field('英文字号', number('secondarySize', 'min="50" max="160" step="1"', '%'))}
      ${field(first.lineHeight, number('primaryLineHeight', height, '倍'))}
      ${field('英文行距', number('secondaryLineHeight', height, '倍'))}
    </fieldset>
    ${check('bilingual', first.bilingual)}
    <p id="hymn-bilingual-hint" class="hymn-hint" hidden>${first.hint}</p>
  </fieldset>
  <fieldset>
    <legend>分页与对齐</legend>
    <div class="hymn-field-grid">
      <label class="field"><span id="hymn-lines-label"></span><span class="hymn-amount"><input type="number"
        name="lines" min="1" max="12" step="1" required><span id="hymn-lines-unit"></span></span></label>
      ${field(
        '对齐',
        `<select name="align" data-compact-select><option value="center">居中</option>
          <option value="left">左对齐</option></select>`,
      )}
    </div>
    <p id="hymn-lines-hint" class="hymn-hint"></p>
  </fieldset>
  <fieldset>
    <legend>显示内容</legend>
    ${check('showTitle', '显示歌名')}${check('showSection', '显示段名')}${check('showNextLine', '分屏播放时提示下一句')}
  </fieldset>
</div>`

/**
 * Of the song, only the choice between Korean and Chinese labels goes in; its words never become
 * markup.
 */
const markup = (song: LyricSong) =>
  uiHTML(`${presetBar()}
<div class="hymn-appearance-body">
  <div id="hymn-appearance-sample"></div>
  <div class="hymn-appearance-settings">
    <div class="segmented" role="tablist" aria-label="歌词外观设置">
      <button id="hymn-layout-tab" type="button" role="tab" aria-controls="hymn-layout-panel">排版</button>
      <button id="hymn-colors-tab" type="button" role="tab" aria-controls="hymn-colors-panel">配色</button>
    </div>
    ${layoutPanel(firstLineTexts(song))}
    <div id="hymn-colors-panel" role="tabpanel" aria-labelledby="hymn-colors-tab"></div>
  </div>
</div>
${check('default', '设为其他诗歌的默认外观')}`)

/**
 * Each name is a key of the style and also the name of its control, so the two have to be renamed
 * together.
 */
const numberFields = [
  'size',
  'lineHeight',
  'primarySize',
  'secondarySize',
  'primaryLineHeight',
  'secondaryLineHeight',
] as const
/**
 * Kept apart because an unticked box has no entry in the form's data at all.
 */
const flagFields = ['bilingual', 'showTitle', 'showSection', 'showNextLine'] as const

/** Arrows, Home and End lead from tab to tab. */
function setupTabs(form: HTMLFormElement): void {
  const tabs = [...form.querySelectorAll<HTMLElement>('[role="tab"]')]
  const panelOf = (tab: HTMLElement) => form.querySelector<HTMLElement>(`#${tab.getAttribute('aria-controls')}`)!
  const activate = (chosen: HTMLElement) => {
    for (const tab of tabs) {
      tab.ariaSelected = String(tab === chosen)
      // Only the chosen tab can be reached with Tab; the arrows lead to the other one.
      tab.tabIndex = tab === chosen ? 0 : -1
      panelOf(tab).hidden = tab !== chosen
    }
  }
  for (const [index, tab] of tabs.entries()) {
    tab.addEventListener('click', () => activate(tab))
    tab.addEventListener('keydown', event => {
      // Holds for exactly two tabs: 1 - 0 is 1 and 1 - 1 is 0. A third would need another way to
      // find its neighbours.
      const other = tabs[1 - index]!
      const next = { ArrowLeft: other, ArrowRight: other, Home: tabs[0]!, End: tabs.at(-1)! }[event.key]
      // Other keys keep their usual effect.
      if (!next) return
      event.preventDefault()
      activate(next)
      next.focus()
    })
  }
  // The browser can show its message only on a field that is in sight.
  form.addEventListener(
    'invalid',
    ({ target }) => {
      // Finds the tab by the panel that holds the faulty field. `invalid` does not bubble, so the
      // form has to listen in the capture phase.
      const tab = tabs.find(each => panelOf(each).contains(target as Node))
      if (tab) activate(tab)
    },
    { capture: true },
  )
  activate(tabs[0]!)
}

export function openAppearance(
  draft: Draft,
  openDialog: OpenDialog,
  enhanceTextColor: ProjectionTextFieldsOptions['enhanceTextColor'],
): void {
  // Taken once, so saving stores under the id of the song for which the dialog was opened.
  const { song } = draft
  if (!song) return
  const body = element('div')
  body.innerHTML = markup(song)
  const form = openDialog({
    title: t('歌词外观'),
    body,
    save,
    className: 'projection-text-dialog hymn-appearance-dialog',
  })
  const find = <T extends HTMLElement = HTMLElement>(selector: string) => form.querySelector<T>(selector)!
  const input = (name: string) => find<HTMLInputElement>(`[name="${name}"]`)
  // The style that was last put into the form, which stands in for a number while its field is
  // empty.
  let loaded = song.lyricStyle

  function readStyle(): LyricStyle {
    // Brings in the colours and other plain fields. Disabled controls and unticked boxes are
    // missing from it, so the loops below read these from the controls.
    const given: Record<string, unknown> = Object.fromEntries(new FormData(form))
    // What a disabled group holds is part of the style as well, and an emptied number is none yet.
    for (const name of numberFields) given[name] = input(name).value === '' ? loaded[name] : input(name).value
    // Written for false as well, so that an unticked box is not taken for one that was never set.
    for (const name of flagFields) given[name] = input(name).checked
    // Both selects are in the bilingual group, which is disabled in single-language layout.
    for (const name of ['primaryFont', 'secondaryFont']) given[name] = input(name).value
    return lyricStyle(given)
  }

  function renderSample(sampleBody: HTMLElement): void {
    const style = readStyle()
    // The copy is made anew when the live frame comes back into the workspace.
    const pages = lyricPages({ ...draft.song, lyricStyle: style })
    // The screen that the draft would turn to with this look, so the sample shows what saving
    // would lead to.
    const index = draft.pageAfter({ lyricStyle: style })
    // Without such a screen the first one serves as the sample, and the cue of a next line is left
    // out.
    const page = pages[index ?? 0]
    const sample = sampleBody.closest<HTMLElement>('.text-appearance-sample')!
    writeLyricStyle(sample, style)
    sample.querySelector('.text-appearance-section')!.textContent = page?.label ?? ''
    const cue = index === undefined ? undefined : renderNextCue(pages[index + 1], style)
    // The section's name stands above, in its own colour.
    const lines = page ? [renderStanza(page, { ...style, showSection: false })] : []
    // The sample is rebuilt whole, so a cue that no longer applies goes with the old lines.
    sampleBody.replaceChildren(...lines, ...(cue ? [cue] : []))
    sample.scrollTop = 0
  }

  function refreshBilingual(): void {
    const isBilingual = input('bilingual').checked
    for (const [selector, isShown] of [
      ['#hymn-single-fields', !isBilingual],
      ['#hymn-bilingual-fields', isBilingual],
    ] as const) {
      const group = find<HTMLFieldSetElement>(selector)
      // Hiding alone would not do: a disabled group is also passed over by validation, so a faulty
      // number in it cannot block saving.
      group.hidden = group.disabled = !isShown
    }
    // This is the font for a single language; in bilingual layout each language has its own
    // select.
    find('.text-appearance-font').hidden = isBilingual
    find('#hymn-bilingual-hint').hidden = !isBilingual
    // The same number counts pairs in bilingual layout and lines otherwise: 2 means four lines in
    // the first case and two in the second.
    find('#hymn-lines-label').textContent = isBilingual ? t('每屏组数') : t('每屏行数')
    find('#hymn-lines-unit').textContent = isBilingual ? t('组') : t('行')
    find('#hymn-lines-hint').textContent = isBilingual ? t('每组两行，用于分屏播放。') : t('每屏行数用于分屏播放。')
  }

  function applyStyle(style: LyricStyle): void {
    // Set before anything is read back, so that an empty field falls back on the new style and not
    // on the former.
    loaded = style
    for (const [name, value] of Object.entries(style)) {
      // Each key of the style needs a control of its name, the colours included, so the colour
      // fields have to be mounted before this runs.
      const control = input(name)
      if (typeof value === 'boolean') control.checked = value
      else control.value = String(value)
    }
    // Values set from code fire no events, so the groups, the sample and the preset bar are
    // refreshed by hand. The bar comes last, as it compares the finished form.
    refreshBilingual()
    fields.refresh()
    presets.refresh()
  }

  function save(): void {
    const style = readStyle()
    // The same text serves the song and the default, so both hold the identical look.
    const stored = JSON.stringify(style)
    localState.setItem(songStyleKey(song!.songId), stored)
    if (input('default').checked) localState.setItem(defaultKey, stored)
    // Comes after storing, so if storing throws, the draft keeps its former look.
    draft.edit({ lyricStyle: style })
  }

  // Creating the bar only fills its list. Its comparison with the form has to wait until the
  // colour fields exist, and first happens through `applyStyle` below.
  const presets = createPresetBar(form, song.lyricStyle, { readStyle, applyStyle })
  const fields = mountProjectionTextFields(find('#hymn-colors-panel'), song.lyricStyle, {
    title: song.title,
    section: '',
    body: '',
    lyric: true,
    enhanceTextColor,
    renderBody: renderSample,
  })
  find('.text-appearance-preview h3').textContent = t('歌词预览')
  find('.text-appearance-custom > legend').textContent = t('自定义颜色')
  // Moves the preview out of the colours panel, so that it stays in sight on both tabs.
  find('#hymn-appearance-sample').append(find('.text-appearance-preview'))
  // The font field is moved to the layout panel in the same way, since it belongs with size and
  // line height.
  find('#hymn-text-group > legend').after(find('.text-appearance-font'))
  const fonts = find<HTMLSelectElement>('[name="font"]').options
  // An option can stand in only one select, so copies are made. They have to be there before
  // `applyStyle`, because a select cannot take a value that it has no option for.
  find('[name="primaryFont"]').append(...Array.from(fonts, option => option.cloneNode(true)))
  setupTabs(form)
  input('bilingual').addEventListener('change', refreshBilingual)
  const reset = button(t('恢复系统默认'), () => {
    // The choice is reset first, so that the refresh inside `applyStyle` compares with the look
    // that ships. Nothing is stored until the dialog is saved.
    presets.clear()
    input('default').checked = false
    applyStyle(lyricStyle())
  })
  form.querySelector('footer > button')!.before(reset)
  // Runs after the fields are mounted and moved and the fonts copied, as it writes to all of them.
  applyStyle(song.lyricStyle)
  presets.focus()
}
