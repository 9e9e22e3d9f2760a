// The fields of the selected object, the layer list, and the texts that don't fit their boxes.

import { t } from '../../common/i18n.ts'
import { whenChanged } from '../../common/signals.ts'
import { element } from '../../common/ui-actions.ts'
import { activeObjects, carriesData, kindOf } from '../../slides/slide-geometry.ts'
import type { SlideObject } from '../../slides/types.ts'
import { createTableInspector } from '../slide-table-controls.ts'
import type { TableInspector } from '../types.ts'
import { mutateTable } from './canvas-half/cells.ts'
import { closeMenu } from './canvas-half/menu.ts'
import { readTable, selectedObject } from './canvas-half/selected.ts'
import { options, selection } from './given.ts'
import { inspected } from './inspected.ts'
import { contentField } from './panel-half/content.ts'
import { type ObjectFields, objectFields } from './panel-half/fields.ts'
import { createLayers } from './panel-half/layers.ts'
import { createOverflow } from './panel-half/overflow.ts'
import { createPictureLook } from './panel-half/picture-look.ts'
import { createPictureSource } from './panel-half/picture-source.ts'
import { alignmentGroup, createPlacement } from './panel-half/placement.ts'
import { createPresets } from './panel-half/presets.ts'
import { createShapeSections, textBoxCorners } from './panel-half/shape.ts'

function sectionOf(...content: HTMLElement[]): HTMLElement {
  const section = element('section', 'slide-inspector-section')
  section.append(...content)
  return section
}

/** Controls that show no name of their own tell it when the pointer rests on them. */
function nameControls(area: HTMLElement): void {
  for (const control of area.querySelectorAll<HTMLElement>('input, textarea, select, button')) {
    // A title that is already set stays. Otherwise the first that isn't empty wins: the
    // aria-label, the caption that opens the surrounding label, the control's own text.
    control.title ||=
      control.ariaLabel || control.closest('label')?.firstElementChild?.textContent || control.textContent
  }
}

/**
 * Nothing here enables the controls again: after unlocking, the fields have to be built anew.
 */
function disableControls(...areas: HTMLElement[]): void {
  const controls = areas.flatMap(area => [
    ...area.querySelectorAll<HTMLButtonElement>('input, textarea, select, button'),
  ])
  for (const control of controls) control.disabled = true
}

/**
 * Builds the lasting parts of the inspector once and then lets the signals drive them. Overflow
 * list, layer list and the makers of sections stay; the contents of `properties` and the looks are
 * replaced on every `render`.
 */
export function setupObjectPanel(): void {
  const { container } = options
  const overflow = createOverflow()
  const properties = element('div', 'slide-object-properties')
  const layers = createLayers()
  const pictureSource = createPictureSource()
  const pictureLook = createPictureLook()
  const shapeSections = createShapeSections()
  const placement = createPlacement()
  const presets = createPresets()
  // These three belong to the object shown at the moment. `render` resets the inspector and the
  // followers before it builds anything, so that no signal reaches the controls of an earlier
  // object.
  let tableInspector: TableInspector | undefined
  let looksSection: HTMLElement | undefined
  let followers: readonly (() => void)[] = []
  container.append(overflow.panel, properties, layers.panel)

  function tableSections(fields: ObjectFields): HTMLElement[] {
    // Kept beyond the building so that the table signal can bring it up to date without a new
    // rendering.
    tableInspector = createTableInspector({ read: readTable, mutate: mutateTable, getColors: options.tableColors })
    return [sectionOf(contentField(fields)), sectionOf(tableInspector.section)]
  }

  function kindSections(fields: ObjectFields): HTMLElement[] {
    switch (kindOf(fields.object)) {
      case 'image':
        return [pictureSource.build(fields), pictureLook(fields)]
      case 'table':
        return tableSections(fields)
      case 'chart':
        return [sectionOf(contentField(fields))]
      case 'text': {
        const content = sectionOf(alignmentGroup(fields), contentField(fields))
        return [content, ...textBoxCorners(fields)]
      }
      case 'shape':
        return shapeSections(fields)
    }
  }

  /** All at once, so that the inspector doesn't lose its place while there is nothing in it. */
  function show(sections: readonly HTMLElement[], looks?: HTMLElement): void {
    // The sections are complete by now, as the caller built them for its argument. The looks stand
    // outside `properties`, behind the layer list, and so have to be removed on their own.
    properties.replaceChildren(...sections)
    looksSection?.remove()
    looksSection = looks
    if (looks) container.append(looks)
  }

  function showObject(object: SlideObject): void {
    const fields = objectFields(object)
    // The array is still empty here. The sections built below push into this same array, so it
    // must not be copied.
    followers = fields.followers
    const hasLooks = !carriesData(object)
    show([...kindSections(fields), placement.build(fields)], hasLooks ? presets(fields) : undefined)
    nameControls(properties)
    // Comes after `show`, which has set `looksSection` to the new one. The layer list is left out,
    // because its lock button has to stay usable.
    if (object.locked) disableControls(properties, ...(looksSection ? [looksSection] : []))
  }

  function showHint(hasObjects: boolean): void {
    const hint = hasObjects
      ? t('点击元素可拖动位置；选中后拖动四角调整大小，按住 Shift 保持比例。')
      : t('使用工具栏添加新元素，或选中原有元素直接修改。')
    // With several layers chosen there is no single object to show, and the hint about choosing
    // one would be out of place, so the area stays empty.
    show(selection.layers.size ? [] : [sectionOf(element('small', undefined, hint))])
  }

  // The selection holds ids, and these can outlive their objects when another page is shown or a
  // layer is deleted. Removing entries from a set while walking through it is allowed.
  function forgetRemoved(objects: readonly SlideObject[]): void {
    const present = new Set(objects.map(({ id }) => id))
    for (const id of selection.layers) if (!present.has(id)) selection.layers.delete(id)
    if (!present.has(selection.anchor)) selection.anchor = undefined
  }

  function checkOverflow(): void {
    // The fields follow the object first, then the texts are measured. The layer list and the
    // frame on the canvas both use that one result.
    for (const follow of followers) follow()
    const overflowing = overflow.check()
    layers.sync(overflowing)
    const current = selectedObject()
    const frame = options.canvas.parentElement?.querySelector('.slide-object-selection')
    frame?.classList.toggle('has-text-overflow', current !== undefined && overflowing.has(current))
  }

  // The order matters: the selection is cleaned before `selectedObject` is asked, and the old
  // followers are dropped before `checkOverflow` would run them.
  function render(): void {
    closeMenu()
    overflow.forget()
    const slide = options.getSlide()
    const objects = slide ? activeObjects(slide) : []
    // A page in source mode keeps the inspector even without objects; any other page needs at
    // least one.
    container.hidden = !slide || (!slide.sourceMode && !objects.length)
    forgetRemoved(objects)

    pictureSource.release()
    tableInspector = undefined
    followers = []
    checkOverflow()

    const object = selectedObject()
    if (object) showObject(object)
    else showHint(objects.length > 0)
  }

  // From the widest to the narrowest: only the page signal builds fields anew. The others update
  // what is there, so a control being typed in keeps its focus.
  whenChanged(() => inspected.page, render)
  whenChanged(() => inspected.object, checkOverflow)
  whenChanged(() => inspected.place, placement.showPlace)
  whenChanged(
    () => inspected.table,
    () => tableInspector?.sync(),
  )
}
