// The form fields of a text appearance: palettes, font, colours and a sample that follows every change.
// The scripture form can keep the scene's own background; the lyric form has more fields around this one.

import type { ProjectionFont, TextAppearance } from '../frames/text-appearance.ts'
import { t, uiHTML } from '../i18n.ts'
import { element } from '../ui-actions.ts'
import {
  type ColorRole,
  type ColorSet,
  colorRoles,
  defaultScriptureTextStyle,
  fontOptions,
  type ProjectionPalette,
  projectionFont,
  projectionPalettes,
  projectionTextContrast,
  scriptureBackgroundSample,
} from './appearance.ts'

/**
 * A ratio of exactly 4.5 gives no warning. The message in `refresh` spells the number out, so both
 * must change together. It is a hint only: `readStyle` returns faint colours all the same.
 */
const leastContrast = 4.5

export interface ProjectionTextFieldsOptions {
  /** The texts of the sample. */
  title: string
  section: string
  body: string
  /**
   * Left out means scripture, which adds the box for following the title and the reset button.
   */
  lyric?: boolean
  /** The kit's colour field in place of the browser's. The screens load this module as well, and have no kit. */
  enhanceTextColor?(input: HTMLInputElement, label: string): void
  /** Fills the sample's body, after every change of the form. */
  renderBody?(body: HTMLElement, form: HTMLFormElement): void
}

export interface ProjectionTextFields {
  /**
   * To be called after a script has changed a field, since that fires no input event.
   */
  refresh(): void
  /**
   * Reads the controls at the moment of the call, so the result is not a record that updates
   * itself.
   */
  readStyle(): TextAppearance
}

/**
 * The caller's sample texts stay out of this string and are set later as text content, so a "<" in
 * a title is shown as a character. Lyrics get neither the follow box nor the reset button, so the
 * mount must look for those in scripture only.
 */
function markup(lyric: boolean): string {
  return uiHTML(`
    <fieldset class="text-palette-fieldset">
      <legend>内置配色</legend>
      <div class="text-palette-options"></div>
    </fieldset>
    <div class="text-appearance-preview">
      <h3>配色预览</h3>
      <div class="text-appearance-sample">
        <strong class="text-appearance-title"></strong>
        <span class="text-appearance-section"></span>
        <div class="text-appearance-sample-body"></div>
      </div>
      <p class="text-appearance-warning" role="status"></p>
    </div>
    <fieldset class="text-appearance-custom">
      <legend>字体与颜色</legend>
      <label class="text-appearance-font">
        <span>字体</span>
        <select name="font" aria-label="字体" data-font-select data-compact-select></select>
      </label>
      <div class="text-appearance-colors">
        <label><span>背景色</span><input type="color" name="background"></label>
        <label><span>${lyric ? '歌名颜色' : '书卷名颜色'}</span><input type="color" name="titleColor"></label>
        <label><span>正文颜色</span><input type="color" name="color"></label>
        <label><span>${lyric ? '段名颜色' : '章号与节号'}</span><input type="color" name="sectionColor"></label>
      </div>
      ${
        lyric
          ? ''
          : `<div class="text-appearance-color-actions">
        <label><input type="checkbox" class="text-appearance-follow-title"><span>章号与节号跟随书卷名</span></label>
        <button type="button" class="text-appearance-reset-colors">恢复默认颜色</button>
      </div>`
      }
    </fieldset>`)
}

function paletteButton(palette: ProjectionPalette, choose: () => void): HTMLButtonElement {
  const option = element('button', 'text-palette-option')
  // Without this a button inside a form submits it when pressed.
  option.type = 'button'
  const swatch = element('span', 'text-palette-swatch')
  swatch.ariaHidden = 'true'
  swatch.style.backgroundColor = palette.background
  const samples: [string, string][] = [
    ['Aa', palette.titleColor],
    ['Aa', palette.color],
    ['01', palette.sectionColor],
  ]
  for (const [text, color] of samples) {
    const sample = element('span', '', text)
    sample.style.color = color
    swatch.append(sample)
  }
  const check = element('span', 'text-palette-check', '✓')
  check.ariaHidden = 'true'
  option.append(swatch, element('span', 'text-palette-name', t(palette.name)), check)
  option.addEventListener('click', choose)
  return option
}

/** Ends the fields that a container held before: a dialog mounts them anew each time it opens. */
const mounted = new WeakMap<HTMLElement, AbortController>()

/**
 * Builds the fields inside the container, fills them from `style`, then lets each change run
 * `refresh`, which redraws the sample from the controls. The controls hold the state, apart from
 * `customBackground`, which remembers what a colour picker cannot express.
 */
export function mountProjectionTextFields(
  container: HTMLElement,
  style: TextAppearance,
  { title, section, body, lyric = false, enhanceTextColor, renderBody }: ProjectionTextFieldsOptions,
): ProjectionTextFields {
  // The form can outlive the fields. Without this, the listener of an earlier mount would go on
  // refreshing elements that are no longer in the page.
  mounted.get(container)?.abort()
  const life = new AbortController()
  mounted.set(container, life)
  container.classList.add('projection-text-fields')
  container.innerHTML = markup(lyric)
  const find = <T extends HTMLElement = HTMLElement>(selector: string) => container.querySelector<T>(selector)!
  // The container must already stand inside a form; otherwise adding the listener below throws.
  const form = container.closest('form')!

  const fontSelect = find<HTMLSelectElement>('select')
  for (const { id, label } of fontOptions) {
    const option = new Option(t(label), id, id === style.font, id === style.font)
    option.style.fontFamily = projectionFont(id)
    fontSelect.add(option)
  }

  const inputs = Object.fromEntries(
    colorRoles.map(role => [role, find<HTMLInputElement>(`input[name="${role}"]`)]),
  ) as Record<ColorRole, HTMLInputElement>
  const setColors = (colors: ColorSet) => {
    for (const role of colorRoles) inputs[role].value = colors[role]
  }
  const readColors = () => Object.fromEntries(colorRoles.map(role => [role, inputs[role].value])) as ColorSet
  // A colour input cannot be empty, so null is shown as a sample background or as the title's
  // colour. `customBackground` and the follow box keep the fact that it was null.
  setColors({
    background: style.background ?? scriptureBackgroundSample,
    titleColor: style.titleColor,
    color: style.color,
    sectionColor: style.sectionColor ?? style.titleColor,
  })
  // Runs after the values are set, so a replacement field finds the right colour in its input.
  for (const input of Object.values(inputs)) {
    enhanceTextColor?.(input, input.closest('label')!.textContent.trim())
  }
  let customBackground = style.background !== null
  const follow = lyric ? undefined : find<HTMLInputElement>('.text-appearance-follow-title')
  if (follow) follow.checked = style.sectionColor === null

  const sample = find('.text-appearance-sample')
  const sampleTitle = find('.text-appearance-title')
  const sampleSection = find('.text-appearance-section')
  const sampleBody = find('.text-appearance-sample-body')
  sampleTitle.textContent = title
  sampleSection.textContent = section
  sampleBody.textContent = body
  if (renderBody) find('.text-appearance-preview h3').textContent = t('外观预览')
  if (!lyric) {
    const reference = element('div', 'text-appearance-reference')
    // Appending moves the two elements out of the sample, so the reference reads as one line, such
    // as "约翰福音 3:16", above the body.
    reference.append(sampleTitle, ' ', sampleSection)
    sample.prepend(reference)
  }

  // In scripture the chapter and verse numbers belong to the reference and take its colour.
  const colorsOf = (palette: ProjectionPalette): ColorSet =>
    lyric ? palette : { ...palette, sectionColor: palette.titleColor }
  // The adjusted colours serve both the click and the comparison in `refresh`. Comparing with the
  // raw palette would leave a chosen scripture palette unpressed, as its section colour differs
  // from its title colour.
  const palettes = projectionPalettes.map(palette => {
    const colors = colorsOf(palette)
    const option = paletteButton(palette, () => {
      setColors(colors)
      customBackground = true
      if (follow) follow.checked = true
      refresh()
    })
    return { colors, option }
  })
  find('.text-palette-options').append(...palettes.map(({ option }) => option))

  const warning = find('.text-appearance-warning')
  // Lyric forms may have checkboxes named for these parts, outside this container. A part without
  // such a box stays visible, and in scripture nothing is hidden.
  const hiddenByForm = (name: string) => {
    const box = lyric ? form.querySelector<HTMLInputElement>(`input[type="checkbox"][name="${name}"]`) : null
    return box !== null && !box.checked
  }

  function refresh(): void {
    // Must come before the colours are read, or the sample and the contrast would use the old
    // section colour for one more change.
    if (follow?.checked && inputs.sectionColor.value !== inputs.titleColor.value) {
      inputs.sectionColor.value = inputs.titleColor.value
    }
    const colors = readColors()
    sample.style.backgroundColor = colors.background
    sample.style.fontFamily = projectionFont(fontSelect.value)
    sample.style.setProperty('--projection-text-section', colors.sectionColor)
    sampleTitle.style.color = colors.titleColor
    sampleSection.style.color = colors.sectionColor
    sampleBody.style.color = colors.color
    sampleTitle.hidden = hiddenByForm('showTitle')
    sampleSection.hidden = hiddenByForm('showSection')
    renderBody?.(sampleBody, form)
    const message = projectionTextContrast(colors) < leastContrast ? t('部分文字与背景的对比度低于 4.5:1。') : ''
    // The paragraph is a status region, so it is written only when the message changes; dragging
    // through colours should not announce the same warning again.
    if (warning.textContent !== message) warning.textContent = message
    for (const { colors: palette, option } of palettes) {
      // Pressed means that all four colours match, however they were chosen. Colour inputs return
      // lowercase hex, so palettes must be written in lowercase too.
      option.ariaPressed = String(colorRoles.every(role => palette[role] === colors[role]))
    }
  }

  if (follow) {
    // This listener on the input runs before the event bubbles up to the form. If the box were
    // still ticked when `refresh` ran, the new colour would be overwritten with the title's.
    inputs.sectionColor.addEventListener('input', () => {
      follow.checked = false
    })
    // Any choice counts, even the sample colour itself: picking #080e15 saves that colour instead
    // of null.
    inputs.background.addEventListener('input', () => {
      customBackground = true
    })
    // Leaves the font alone. The flag and the ticked box make the next `readStyle` return null for
    // background and section, while the pickers show the colours standing in for them.
    find('.text-appearance-reset-colors').addEventListener('click', () => {
      customBackground = false
      setColors({
        background: scriptureBackgroundSample,
        titleColor: defaultScriptureTextStyle.titleColor,
        color: defaultScriptureTextStyle.color,
        sectionColor: defaultScriptureTextStyle.titleColor,
      })
      follow.checked = true
      refresh()
    })
  }
  // Listens on the whole form, so that fields around this container, such as the lyric checkboxes,
  // update the sample as well.
  form.addEventListener('input', refresh, { signal: life.signal })
  // Calls `renderBody` for the first time, before the mount has returned, so that callback cannot
  // rely on the returned object yet.
  refresh()

  return {
    refresh,
    readStyle() {
      const colors = readColors()
      return {
        background: customBackground ? colors.background : null,
        color: colors.color,
        titleColor: colors.titleColor,
        sectionColor: follow?.checked ? null : colors.sectionColor,
        font: fontSelect.value as ProjectionFont,
      }
    },
  }
}
