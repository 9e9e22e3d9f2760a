// The workspace in which a new document starts, from a template or from a blank page.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, button, closeWorkspace, element, openWorkspace, showFeedback } from '../../common/ui-actions.ts'
import { newSlide } from '../../slides/slide-geometry.ts'
import {
  publicTemplates,
  type SlideTemplate,
  type TemplateCategory,
  templateCategories,
} from '../../slides/slide-template-catalog.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { recommendedRatio, recommendRatio } from '../inspector/page-ratio.ts'
import { edit } from '../opening.ts'
import { loadArtwork, templateSlides } from '../template-pages.ts'
import { createTemplateCovers } from './covers.ts'

/**
 * Builds the filter buttons and template cards once, and starts a document from the template or
 * blank page that is pressed. A template waits for its picture, so openTemplate notes
 * chooserVersion and goes on only if the number is the same afterwards and the workspace is still
 * shown. A change of filter or a new opening raises the number through forgetOpening. Both kinds
 * of document end in begin, which closes the workspace and hands the pages to the editor.
 */
type TemplateFilter = 'all' | TemplateCategory

/**
 * Filled once at setup; the filter hides cards but never removes them.
 */
const cards = new Map<HTMLElement, TemplateCategory>()
const filterButtons = new Map<TemplateFilter, HTMLElement>()
let templateFilter: TemplateFilter = 'all'
/** The picture of a template is on its way. */
let templateOpening = false
/** Goes up when the operator goes on to something else: a template begun before that opens nothing. */
let chooserVersion = 0

function forgetOpening(): void {
  chooserVersion += 1
  // Reset here because the opening that was given up no longer does it: its version is out of date
  // by then.
  templateOpening = false
  showFeedback($('#slide-template-feedback'))
}

function renderTemplateFilter(): void {
  for (const [filter, button] of filterButtons) button.ariaPressed = String(filter === templateFilter)
  for (const [card, category] of cards) card.hidden = templateFilter !== 'all' && category !== templateFilter
  $('#slide-blank-template').hidden = templateFilter !== 'all'
  $('#slide-template-list').scrollTop = 0
  const shown = [...cards.keys()].filter(card => !card.hidden)
  $('#slide-template-status').textContent = t('{0} 套模板', [shown.length])
}

function begin(title: string, slides: Slide[]): void {
  closeWorkspace($('#slide-templates'))
  edit({ title, aspectRatio: recommendedRatio(), slides })
}

async function openTemplate(template: SlideTemplate): Promise<void> {
  const feedback = $('#slide-template-feedback')
  // While one picture loads, further presses are ignored, on other templates too.
  if (templateOpening) return
  templateOpening = true
  showFeedback(feedback, t('正在加载模板…'), 'working')
  const version = chooserVersion
  // The check for a hidden workspace is needed for the way back, which closes it without raising
  // the version.
  const isWanted = () => version === chooserVersion && !$('#slide-templates').hidden
  try {
    const artwork = await loadArtwork(template.image)
    if (isWanted()) begin(t(template.title), templateSlides(template, artwork))
  } catch (error) {
    if (isWanted()) showFeedback(feedback, interfaceErrorMessage(error, '无法读取模板背景，请重试。'))
  } finally {
    // An old opening must not release the lock of a newer one. Begun at version 3, it ends after a
    // filter change made it 4, and leaves the flag to the template begun since.
    if (version === chooserVersion) templateOpening = false
  }
}

/** Opens the templates for a new document. */
export function choose(): void {
  // Comes first, so that a picture still loading from an earlier visit opens nothing in this one.
  forgetOpening()
  openWorkspace($('#slide-templates'))
  $('#slide-template-list').scrollTop = 0
  void recommendRatio()
}

export function setupTemplateChooser(): void {
  const panel = $('#slide-templates')
  const list = $('#slide-template-list')
  const blankCreate = $('#slide-blank-create')
  const blankTemplate = $('#slide-blank-template')

  for (const [filter, name] of [['all', '全部模板'], ...templateCategories] as const) {
    const filterButton = button(t(name), () => {
      templateFilter = filter
      forgetOpening()
      renderTemplateFilter()
    })
    filterButton.dataset.templateFilter = filter
    filterButtons.set(filter, filterButton)
  }
  $('#slide-template-filters').append(...filterButtons.values())

  const templateCover = createTemplateCovers(list)
  for (const template of publicTemplates) {
    const { category, title, label, pages } = template
    const card = button('', () => void openTemplate(template), 'slide-template')
    card.dataset.templateCategory = category
    // A template without a label shows its page count alone, with no dot after it.
    const details = [t('{0} 页', [pages.length]), label && t(label)].filter(Boolean).join(' · ')
    card.append(templateCover(template), element('strong', '', t(title)), element('small', '', details))
    cards.set(card, category)
  }
  list.append(...cards.keys())
  // Sets the pressed button and the count for the first time.
  renderTemplateFilter()

  // Passes the press on, so that both ways to a blank page run the same handler.
  blankTemplate.addEventListener('click', () => blankCreate.click())
  blankCreate.addEventListener('click', () => {
    begin(t('未命名文档'), [newSlide()])
    const { input } = session.deckFields.inputs.title
    input.focus()
    input.select()
  })
  $('#slide-templates-back').addEventListener('click', () => {
    closeWorkspace(panel)
    $('#presentation-create').focus()
  })
}
