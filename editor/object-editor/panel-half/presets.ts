// The section in which the look of the selected object gets a name, and the object a look that has one.

import { t } from '../../../common/i18n.ts'
import { actionIcon, button, captionedField, element } from '../../../common/ui-actions.ts'
import { applyObjectStyle, readObjectStyle } from '../../slide-object-style.ts'
import { selectedObject } from '../canvas-half/selected.ts'
import { objectChanged } from '../canvas-half/selection.ts'
import { options } from '../given.ts'
import { showObjects } from '../inspected.ts'
import { disclosure, type ObjectFields } from './fields.ts'
import { presetSample } from './preset-samples.ts'
import { type ObjectPreset, presetLimit, readPresets, writePresets } from './preset-store.ts'

/**
 * Joins the saved looks and a row for naming a new one into a section for one object. Saving
 * copies the object's look into the stored list and has the rows drawn again; applying writes a
 * stored look into the object. Saving and removing read the list from storage first and write it
 * back whole, so they build on what is stored at that moment. Applying and saving do nothing once
 * another object is selected.
 */
const nameLimit = 40
/**
 * Shared by `namingRow`, which sets it, and `remove`, which looks for it.
 */
const saveButtonId = 'slide-object-preset-save'

interface PresetList {
  list: HTMLElement
  refresh(): void
}

function presetList({ object, canChange }: ObjectFields): PresetList {
  const isShape = object.kind === 'shape'
  const list = element('div', 'slide-presets')
  const focusInside = (selector: string) =>
    options.container.querySelector<HTMLElement>(selector)?.focus({ preventScroll: true })

  function apply(preset: ObjectPreset, control: HTMLElement): void {
    if (!canChange() || selectedObject() !== object) return
    // Has to be asked before `showObjects`, which may replace the control. The focus then goes to
    // the button with the same preset id.
    const isFocused = document.activeElement === control
    options.finishText()
    options.beforeChange()
    applyObjectStyle(object, preset)
    showObjects()
    objectChanged()
    // For a shape the inspector keeps its place.
    if (!isShape) options.selected(object, { fromLayers: false, multiple: false })
    options.beforeChange()
    options.report(t('已应用样式“{0}”，可撤销。', [preset.name]))
    // A stored id may be any string, so it is escaped; a quote in it would break the selector.
    if (isFocused) focusInside(`[data-preset="${CSS.escape(preset.id)}"]`)
  }

  function remove({ id, name }: ObjectPreset): void {
    if (options.isBusy()) return
    try {
      // On a damaged list `readPresets` throws before anything is written.
      writePresets(readPresets().filter(preset => preset.id !== id))
      refresh()
      options.report(t('已删除样式“{0}”，已应用的对象保持原样。', [name]))
      // The pressed button has gone with its row, so the focus moves to the one that saves.
      focusInside(`#${saveButtonId}`)
    } catch (error) {
      options.report(messageOf(error) || t('样式保存失败，请重试。'))
    }
  }

  function presetRow(preset: ObjectPreset): HTMLElement {
    const use = button('', () => apply(preset, use), 'text')
    use.dataset.preset = preset.id
    use.title = use.ariaLabel = t('应用样式：{0}', [preset.name])
    use.append(...presetSample(preset))
    const drop = button(t('删除'), () => remove(preset), 'text')
    drop.ariaLabel = t('删除样式：{0}', [preset.name])
    if (isShape) actionIcon(drop, 'trash', { compact: true })
    const row = element('div')
    row.append(use, drop)
    return row
  }

  function refresh(): void {
    // Emptied before reading, so a failed read leaves no outdated rows behind.
    list.replaceChildren()
    try {
      // Only looks of the object's own kind are offered, though all kinds share one stored list.
      const presets = readPresets().filter(({ kind }) => kind === object.kind)
      const hint = isShape ? t('暂无形状样式') : t('还没有此类对象的样式，输入名称后保存。')
      list.append(...(presets.length ? presets.map(presetRow) : [element('small', undefined, hint)]))
    } catch (error) {
      options.report(messageOf(error) || t('样式库读取失败，请重试。'))
    }
  }

  refresh()
  return { list, refresh }
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : '')

/** The field for the name, with the button that saves. */
function namingRow({ object }: ObjectFields, saved: () => void): HTMLElement {
  const field = element('input')
  field.id = 'slide-object-preset-name'
  field.maxLength = nameLimit
  field.autocomplete = 'off'
  field.placeholder = t('如：信息标题')

  /** Answers why the look can't be kept under this name. */
  function store(name: string): string | undefined {
    if (!name) return t('请先输入预设名称。')
    const presets = readPresets()
    // Counts the presets of all kinds, not only those listed here. The message spells out the 40,
    // so it must change along with `presetLimit`.
    if (presets.length >= presetLimit) return t('最多保存 40 个对象样式，请先删除不再使用的预设。')
    // A name has to be unique within its kind only: a text and a shape may both be called Title.
    const isTaken = presets.some(preset => preset.kind === object.kind && preset.name === name)
    if (isTaken) return t('此名称已存在，请使用其他名称。')
    // The look brings the `kind`, without which `isPreset` would drop the entry on the next
    // reading.
    writePresets([...presets, { id: crypto.randomUUID(), name, ...readObjectStyle(object) }])
    return undefined
  }

  function save(): void {
    if (options.isBusy() || selectedObject() !== object) return
    // Spaces around the name don't count, so one made of spaces alone is refused as empty.
    const name = field.value.trim()
    try {
      const refusal = store(name)
      // On a refusal the typed name stays, ready to be corrected.
      if (refusal) field.focus()
      else saved()
      options.report(refusal ?? t('已将“{0}”保存到本机样式库。', [name]))
    } catch (error) {
      options.report(messageOf(error) || t('样式保存失败，请重试。'))
    }
  }

  field.addEventListener('keydown', event => {
    // An Enter that confirms a word in an input method, as when typing Chinese, must not save.
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    save()
  })
  const saveButton = button(object.kind === 'shape' ? t('保存') : t('保存当前对象样式'), save)
  saveButton.id = saveButtonId
  saveButton.title = t('保存当前对象样式')
  const row = element('div', 'slide-preset-naming')
  row.append(captionedField(t('预设名称'), field), saveButton)
  return row
}

/** The answer builds the section for an object. It is open or closed for all objects alike. */
export function createPresets(): (fields: ObjectFields) => HTMLElement {
  let isOpen = false

  return fields => {
    const { list, refresh } = presetList(fields)
    // `refresh` is handed over as what to do after saving, so the new look appears in the list at
    // once.
    const naming = namingRow(fields, refresh)
    const isShape = fields.object.kind === 'shape'
    const section = disclosure(isShape ? t('形状样式预设') : t('对象样式预设'), isOpen, open => {
      isOpen = open
    })
    section.className = 'slide-inspector-section'
    // Shapes show the list first and no hint; other kinds begin with the hint and the name.
    if (isShape) section.append(list, naming)
    else {
      const hint = t('只应用外观，保留文字、图片、位置和尺寸。预设保存在本机，可跨页和跨文档使用。')
      section.append(element('small', undefined, hint), naming, list)
    }
    return section
  }
}
