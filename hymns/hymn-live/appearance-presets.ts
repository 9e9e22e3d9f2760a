// The presets of the appearance dialog: those that ship, and the operator's own, which are stored at once.
import type { LyricStyle } from '../../common/frames/hymn.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { setFeedbackState } from '../../common/ui-actions.ts'
import { enhanceSelect } from '../../common/widgets/index.ts'
import { lyricStyle } from '../lyrics.ts'
import { builtins, type LyricPreset, presetKey, sameStyle } from './presets.ts'

/**
 * The message in `checkName` names this number too, so the two have to change together.
 */
const mostPresets = 50

export const presetBar = () => `<div class="hymn-presets">
  <label class="field"><span>外观预设</span><select id="hymn-style-preset" data-compact-select></select></label>
  <span id="hymn-preset-changed" class="tag" hidden>已修改</span>
  <button id="hymn-preset-update" type="button" hidden>更新预设</button>
  <button id="hymn-preset-new" type="button" aria-controls="hymn-preset-name-row" aria-expanded="false">另存为预设…</button>
  <div id="hymn-preset-name-row" hidden>
    <label class="field"><span>预设名称</span><input id="hymn-preset-name" name="name" maxlength="40" autocomplete="off"></label>
    <button id="hymn-preset-cancel" type="button">取消命名</button>
    <button id="hymn-preset-save" type="button">保存预设</button>
  </div>
  <p id="hymn-preset-feedback" role="status" data-feedback=""></p>
</div>`

/** An entry of the stored list. What cannot be offered stays in it. */
type StoredPreset = Partial<LyricPreset> | null

/**
 * Anything but an array counts as an empty list.
 */
function readStored(): StoredPreset[] {
  const stored = readLocal<unknown>(presetKey, [])
  return Array.isArray(stored) ? stored : []
}

/**
 * Offers the entries whose id and name are text. The rest are left out here, but stay in storage
 * because `store` works on the raw list.
 */
const ownPresets = (): LyricPreset[] =>
  readStored().flatMap(entry => {
    const { id, name } = entry ?? {}
    return typeof id === 'string' && typeof name === 'string' ? { id, name, ...lyricStyle(entry) } : []
  })

/**
 * Makes names equal that look alike: ` Ａbc ` with a full-width A and `abc` both become `abc`. A
 * missing name becomes empty text.
 */
const comparable = (name: unknown) =>
  String(name ?? '')
    .trim()
    .normalize('NFKC')
    .toLowerCase()

export interface PresetBar {
  refresh(): void
  /** Back to the look that ships. */
  clear(): void
  focus(): void
}

interface StyleForm {
  readStyle(): LyricStyle
  applyStyle(style: LyricStyle): void
}

export function createPresetBar(
  form: HTMLFormElement,
  initial: LyricStyle,
  { readStyle, applyStyle }: StyleForm,
): PresetBar {
  const find = <T extends HTMLElement>(id: string) => form.querySelector<T>(`#hymn-${id}`)!
  const list = find<HTMLSelectElement>('style-preset')
  const nameRow = find('preset-name-row')
  const nameField = find<HTMLInputElement>('preset-name')
  const opener = find('preset-new')
  const updateButton = find<HTMLButtonElement>('preset-update')
  let own = ownPresets()
  const all = () => [...own, ...builtins]
  // The operator's own come first, so a look that equals both kinds is shown as theirs. With no
  // match the list says that the style is a custom one.
  let chosen = all().find(preset => sameStyle(preset, initial))

  const report = (message = '', isError = false) =>
    setFeedbackState(find('preset-feedback'), message, message ? (isError ? 'error' : 'success') : '')

  function renderOptions(): void {
    own = ownPresets()
    const custom = new Option(t('当前自定义样式'), 'custom')
    // Can be shown as the present state, but not picked, for there is no preset behind it.
    custom.disabled = true
    // Names that ship are translated, while the operator's stand as typed. A group without entries
    // is dropped.
    const groups = [
      { label: t('内置预设'), options: builtins.map(({ id, name }) => new Option(t(name), id)) },
      { label: t('我的预设'), options: own.map(({ id, name }) => new Option(name, id)) },
    ].filter(({ options }) => options.length > 0)
    list.replaceChildren(
      custom,
      ...groups.map(({ label, options }) => {
        const group = document.createElement('optgroup')
        group.label = label
        group.append(...options)
        return group
      }),
    )
  }

  function refresh(): void {
    list.value = chosen?.id ?? 'custom'
    // Compares the form as it stands now, so setting a value back by hand also takes the mark
    // away.
    const isChanged = chosen !== undefined && !sameStyle(readStyle(), chosen)
    find('preset-changed').hidden = !isChanged
    // Only the operator's own presets can be overwritten.
    updateButton.hidden = !own.some(({ id }) => id === chosen?.id)
    updateButton.disabled = !isChanged || !nameRow.hidden
  }

  // Opening and closing both empty the field and the message, so a message that should stay has to
  // be reported afterwards.
  function showNameRow(isShown: boolean): void {
    nameRow.hidden = !isShown
    opener.ariaExpanded = String(isShown)
    nameField.value = ''
    nameField.ariaInvalid = null
    report()
    refresh()
    if (isShown) nameField.focus()
  }

  function refuseName(message: string): never {
    nameField.ariaInvalid = 'true'
    nameField.focus()
    throw new Error(message)
  }

  // Compares with the whole stored list, including entries that are not offered, and these count
  // towards the limit as well.
  function checkName(name: string, stored: readonly StoredPreset[]): void {
    if (!name) refuseName(t('请输入预设名称。'))
    const taken = [...builtins.map(preset => t(preset.name)), ...stored.map(preset => preset?.name)]
    if (taken.some(other => comparable(other) === comparable(name))) {
      refuseName(t('此名称已存在，请使用其他名称。'))
    }
    if (stored.length >= mostPresets) throw new Error(t('最多保存 50 个预设。'))
  }

  function store(isUpdate: boolean): LyricPreset {
    // Read anew, so that presets stored since the dialog opened are not overwritten.
    const stored = readStored()
    const target = isUpdate ? stored.find(entry => entry?.id === chosen?.id) : undefined
    if (isUpdate && !target) throw new Error(t('找不到此预设，请重新打开歌词外观。'))
    // An update keeps its name and skips the check, where the name would collide with itself.
    const name = target?.name ?? nameField.value.trim()
    if (!target) checkName(name, stored)
    const preset = { id: target?.id ?? crypto.randomUUID(), name, ...readStyle() }
    // An updated preset keeps its place in the list, and the other entries pass through as they
    // were found.
    const next = target ? stored.map(entry => (entry === target ? preset : entry)) : [...stored, preset]
    localState.setItem(presetKey, JSON.stringify(next))
    return preset
  }

  function savePreset(isUpdate: boolean): void {
    if (!form.reportValidity()) return
    try {
      // Assigned only once storing has succeeded; after a failure the former choice stands and the
      // message is shown.
      chosen = store(isUpdate)
    } catch (error) {
      report(interfaceErrorMessage(error), true)
      return
    }
    renderOptions()
    // `showNameRow` refreshes by itself. Both ways come before the report, which closing the row
    // would wipe out.
    if (isUpdate) refresh()
    else showNameRow(false)
    report(t(isUpdate ? '已更新预设「{0}」。' : '已保存预设「{0}」。', [chosen.name]))
    if (isUpdate) list.focus()
    else opener.focus()
  }

  function leaveNaming(): void {
    showNameRow(false)
    opener.focus()
  }

  list.addEventListener('change', () => {
    const preset = all().find(({ id }) => id === list.value)
    if (!preset) return
    // Has to come before `applyStyle`, which ends in `refresh`, and that sets the list from
    // `chosen`.
    chosen = preset
    report()
    // `applyStyle` looks for a control by each key of what it gets, and there is none for a
    // preset's id.
    applyStyle(lyricStyle(preset))
  })
  opener.addEventListener('click', () => showNameRow(nameRow.hidden === true))
  find('preset-cancel').addEventListener('click', leaveNaming)
  find('preset-save').addEventListener('click', () => savePreset(false))
  updateButton.addEventListener('click', () => savePreset(true))
  nameField.addEventListener('input', () => {
    nameField.ariaInvalid = null
    report()
  })
  nameField.addEventListener('keydown', event => {
    // While an input method is composing, Enter accepts the characters and must not save.
    if (event.isComposing || !['Enter', 'Escape'].includes(event.key)) return
    // Otherwise Enter would submit the whole dialog, and Escape would reach it instead of only
    // ending the naming.
    event.preventDefault()
    event.stopPropagation()
    if (event.key === 'Enter') savePreset(false)
    else leaveNaming()
  })
  form.addEventListener('input', ({ target }) => {
    // The list and the name field have listeners of their own, and neither changes the style by
    // being typed in.
    if (target !== list && target !== nameField) refresh()
  })
  // A palette changes the colours without an event of theirs.
  form.addEventListener('click', ({ target }) => {
    if (target instanceof Element && target.closest('.text-palette-option')) refresh()
  })

  renderOptions()
  enhanceSelect(list)
  return {
    refresh,
    clear() {
      // Only the choice changes here. The caller applies the style afterwards, which refreshes the
      // bar against the new values.
      chosen = builtins[0]
      showNameRow(false)
    },
    focus: () => list.focus({ preventScroll: true }),
  }
}
