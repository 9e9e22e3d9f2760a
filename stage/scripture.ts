// Draws a scripture frame: one passage, several on one screen, and passages beside other editions.

import type { ScripturePassage, ScriptureTranslation, Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { defaultScriptureTextStyle, scriptureTextStyle } from '../common/projection-text-style.ts'
import { element } from '../common/ui-actions.ts'
import { bibleEditions } from '../scripture/bible-versions.ts'
import { reference } from '../scripture/scripture.ts'
import {
  normalizeScriptureComparisonLayout,
  normalizeScriptureVerseLayout,
  renderComparison,
  renderScriptureVerses,
} from '../scripture/verse-elements.ts'
import { fitStage } from './fit.ts'
import { clampTextZoom } from './limits.ts'
import { applyTextAppearance, prepareStage } from './prepare.ts'
import { dropScrollView, isBehind, readPlace, type ScrollView, scrollView, setScrollView } from './scroll-view.ts'
import { updateScrollStage } from './zoom.ts'

/**
 * Every field may be left out, as `renderStage` starts from an empty object. The picked fields
 * travel with a passage; `black` and `read` come from whoever draws.
 */
export interface StageOptions
  extends Pick<
    ScripturePassage,
    | 'pattern'
    | 'scroll'
    | 'textZoom'
    | 'scriptureStyle'
    | 'scriptureVerseLayout'
    | 'scriptureTranslations'
    | 'scriptureComparisonLayout'
  > {
  /**
   * Shuts out the reuse of a standing view, so a black frame always takes the path that drops the
   * former text.
   */
  black?: boolean
  /** What people read. The same passage without a scroll position goes on where they are. */
  read?: ScripturePassage
}

/** Tells passages apart by where they begin and end. */
const textOf = (groups: Verse[][] = []): string =>
  JSON.stringify(groups.map(group => [group[0], group.at(-1)].map(verse => [verse?.id, verse?.chapter, verse?.number])))

/** The reference of a passage; chapter and verses can take a colour of their own. */
function referenceParts(group: readonly Verse[]): (string | HTMLElement)[] {
  // Needs at least one verse; `renderStage` skips empty groups before it asks.
  const text = reference(group[0]!, group.at(-1))
  // "约翰福音 1:50–2:3" is split behind its last space into the book and "1:50–2:3". Without a space
  // `lastIndexOf` gives -1, so the start is 0 and the whole reference goes into the span.
  const detailStart = text.lastIndexOf(' ') + 1
  return [text.slice(0, detailStart), element('span', 'stage-reference-detail', text.slice(detailStart))]
}

/**
 * The verse's own language wins, then that of its edition. An empty string counts as none and
 * falls through.
 */
function languageOf(verse: Verse | undefined): string {
  return verse?.language || bibleEditions.find(edition => edition.id === verse?.bibleVersion)?.language || ''
}

/**
 * Takes any value: what is no array gives no translations, and an entry without an array of
 * groups, even a null one, is dropped.
 */
const readTranslations = (value: unknown): ScriptureTranslation[] =>
  Array.isArray(value) ? value.filter(translation => Array.isArray(translation?.groups)) : []

/** Draws at once. A frame that differs only in scroll or zoom keeps its elements. */
export function renderStage(stage: HTMLElement, groups: Verse[][] | undefined, options: StageOptions = {}): void {
  const { black = false, pattern, scroll, read } = options
  const text = textOf(groups)
  // First draws what people read, at their place, so that the drawing below finds a former view to
  // go on from. The inner call passes a scroll number, which keeps it from coming here again.
  if (scroll === undefined && isBehind(stage, text, read && textOf(read.groups), read?.scroll)) {
    renderStage(stage, read?.groups, { ...read, scroll: read?.scroll ?? 0 })
  }
  const appearance = options.scriptureStyle ? scriptureTextStyle(options.scriptureStyle) : null
  const verseLayout = normalizeScriptureVerseLayout(options.scriptureVerseLayout)
  const translations = readTranslations(options.scriptureTranslations)
  const comparisonLayout = translations.length
    ? normalizeScriptureComparisonLayout(options.scriptureComparisonLayout)
    : ''
  const zoom = clampTextZoom(options.textZoom)
  // Holds what decides the elements. Scroll and zoom are left out on purpose: a frame that differs
  // only in them must keep the same key.
  const key = JSON.stringify([pattern, groups, appearance, verseLayout, translations, comparisonLayout])
  const hasContent = Boolean(groups?.length)

  const current = scrollView(stage)
  if (
    !black &&
    hasContent &&
    current?.kind === 'scripture' &&
    current.key === key &&
    stage.contains(current.viewport)
  ) {
    updateScrollStage(stage, current, zoom, scroll)
    return
  }
  // The former text is measured here, so this has to happen before its view is forgotten and the
  // stage is prepared anew.
  const place = readPlace(stage, text, scroll)
  dropScrollView(stage)
  if (!prepareStage(stage, black, hasContent, pattern) || !groups) return

  const frame = element('div', 'stage-frame scripture-scroll')
  frame.style.setProperty('--scripture-reference-color', defaultScriptureTextStyle.titleColor)
  if (appearance) applyTextAppearance(frame, appearance)
  frame.lang = languageOf(groups[0]?.[0])
  const isCombined = groups.length > 1
  frame.classList.toggle('is-combined', isCombined)
  // Other editions count as more text, so one verse shown beside a translation is not single.
  frame.classList.toggle('single-verse', !isCombined && groups[0]?.length === 1 && !translations.length)
  if (comparisonLayout) {
    frame.classList.add('is-multilingual')
    frame.dataset.comparisonLayout = comparisonLayout
  }

  const heading = element('h1', 'stage-ref')
  heading.hidden = isCombined
  const viewport = element('div', 'stage-content stage-scroll-viewport')
  viewport.setAttribute('role', 'region')
  viewport.setAttribute('aria-label', t('连续经文'))
  const lines = element('div', 'stage-lines')
  for (const [index, group] of groups.entries()) {
    // An empty group has no first verse to name. The index still counts it, so later groups keep
    // their own place when they are matched with the translations.
    if (!group.length) continue
    const content = translations.length
      ? [renderComparison(group, translations, index)]
      : renderScriptureVerses(group, verseLayout)
    if (isCombined) {
      const label = element('h2', 'stage-group-ref')
      label.append(...referenceParts(group))
      const block = element('section', 'stage-group')
      block.append(label, ...content)
      lines.append(block)
    } else {
      heading.append(...referenceParts(group))
      lines.append(...content)
    }
  }
  viewport.append(lines)
  frame.append(heading, viewport)

  // Both zooms start equal, so a newly drawn text stands at its size at once and has nothing to
  // move towards.
  const view: ScrollView = {
    kind: 'scripture',
    key,
    text,
    viewport,
    track: lines,
    zoom,
    displayedZoom: zoom,
    progress: place.progress,
    scrollTop: 0,
    zoomFrame: 0,
  }
  setScrollView(stage, view)
  stage.append(frame)
  fitStage(stage)
  // Compares line positions in the new text, which exist only once the frame is on the stage and
  // fitted. It is missing when the frame brought its own scroll or the stage held another text.
  place.goOn?.(view)
}
