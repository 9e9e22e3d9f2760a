// The stages that show presentation pages. What stands on a stage stays until the next page is drawn, and a picture
// is kept while nothing that matters has changed.

import { samePage, sameRevision } from '../../common/deck-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { element, fillStage, reducedMotion } from '../../common/ui-actions.ts'
import type { PageTransition } from '../../slides/animation-types.ts'
import { animatePageTransition } from '../../slides/slide-animation.ts'
import { readAhead } from './ahead.ts'
import type { PresentationRenderOptions } from './options.ts'
import { createStagePage, type StagePage } from './page.ts'
import type { Picture } from './picture.ts'

interface View {
  /** The one that was asked for last. */
  page: StagePage
  /** Whether it could be drawn; answered again while the picture is kept. */
  result: Promise<boolean>
  hasFailed: boolean
  /** On the stage already. */
  isPlaced: boolean
  /** The page on the stage until then. */
  before?: StagePage
  /** Takes the page before off at once. */
  endTransition?(): void
}

const views = new WeakMap<HTMLElement, View>()

const triggersOf = ({ activeAnimationTriggers = [] }: PresentationFrame): string => activeAnimationTriggers.join('\n')

const samePicture = (one: PresentationFrame, other: PresentationFrame): boolean =>
  (one.step ?? 1) === (other.step ?? 1) &&
  (one.mediaIndex ?? 0) === (other.mediaIndex ?? 0) &&
  triggersOf(one) === triggersOf(other)

/** The view of the state's page, unless somebody else has taken the stage or the page couldn't be drawn. */
function findView(stage: HTMLElement, state: PresentationFrame): View | undefined {
  const view = views.get(stage)
  if (!view || view.hasFailed) return undefined
  const isStanding = !view.isPlaced || stage.firstElementChild === view.page.frame
  return isStanding && samePage(view.page.state(), state) ? view : undefined
}

function createView(stage: HTMLElement, state: PresentationFrame): View {
  const earlier = views.get(stage)
  const page = createStagePage(state, stage)
  if (earlier) page.inherit(earlier.page)
  const view: View = { page, result: Promise.resolve(false), hasFailed: false, isPlaced: false }
  if (earlier?.isPlaced) {
    view.before = earlier.page
    view.endTransition = earlier.endTransition
  } else if (earlier) {
    view.before = earlier.before
    view.endTransition = earlier.endTransition
    earlier.page.release()
  }
  views.set(stage, view)
  if (!stage.hasChildNodes() && !stage.classList.contains('is-black')) {
    stage.append(element('div', 'presentation-frame', t('正在读取幻灯片…')))
  }
  return view
}

/** The page before stays on top until the new one is whole, and then goes as that one's transition says. */
function moveOn(view: View, before: StagePage, transition: PageTransition | undefined): void {
  const { page } = view
  let animations: Animation[] = []
  let hasEnded = false
  const end = () => {
    if (hasEnded) return
    hasEnded = true
    for (const animation of animations) animation.cancel()
    page.frame.style.zIndex = ''
    before.frame.remove()
    before.release()
    page.inherit(before)
  }
  view.endTransition = end
  void page.complete().then(async () => {
    if (hasEnded) return
    animations = animatePageTransition(before.frame, page.frame, transition)
    await Promise.allSettled(animations.map(({ finished }) => finished))
    end()
  })
}

/** The page that leaves as the new one's transition says: on the screens, and within one revision. */
function pageBefore(
  stage: HTMLElement,
  { page, before }: View,
  { preview, draftSlide }: PresentationRenderOptions,
): StagePage | undefined {
  if (!before?.slide() || stage.firstElementChild !== before.frame || reducedMotion().matches) return undefined
  return sameRevision(before.state(), page.state()) && (!preview || draftSlide) ? before : undefined
}

/** Puts the page's frame on the stage, whatever stands there. Answers the page that still covers it. */
function place(
  stage: HTMLElement,
  view: View,
  options: PresentationRenderOptions,
  picture?: Picture,
): StagePage | undefined {
  const outgoing = picture && !picture.isMorph ? pageBefore(stage, view, options) : undefined
  const { before } = view
  view.endTransition?.()
  view.endTransition = undefined
  view.before = undefined
  view.isPlaced = true
  options.takeStage?.()
  if (outgoing) {
    outgoing.retire()
    stage.prepend(view.page.frame)
  } else {
    before?.release(options.preview && !options.onAir)
    fillStage(stage, view.page.frame)
    if (before) view.page.inherit(before)
  }
  return outgoing
}

async function draw(
  stage: HTMLElement,
  view: View,
  state: PresentationFrame,
  options: PresentationRenderOptions,
): Promise<boolean> {
  const { page } = view
  const isWanted = () => views.get(stage) === view
  try {
    const picture = await page.draw(state, options, pageBefore(stage, view, options)?.slide())
    if (!picture || !isWanted()) return false
    const outgoing = view.isPlaced ? undefined : place(stage, view, options, picture)
    page.show(picture)
    if (outgoing) moveOn(view, outgoing, picture.slide?.transition)
    if (!options.preview) readAhead(state)
    if (options.localPlayback) await page.complete()
    return isWanted()
  } catch (error) {
    if (!isWanted()) return false
    view.hasFailed = true
    console.error(error)
    if (!view.isPlaced) place(stage, view, options)
    page.showMessage((error as Error).message || t('无法读取幻灯片。'))
    return false
  }
}

/** Answers whether the page stands on the stage. */
export async function renderPresentation(
  stage: HTMLElement,
  state: PresentationFrame | undefined,
  options: PresentationRenderOptions = {},
): Promise<boolean> {
  if (!state) {
    releasePresentation(stage)
    fillStage(stage, element('div', 'presentation-frame', t('请选择演示文件')))
    return false
  }
  const known = findView(stage, state)
  if (known && samePicture(known.page.state(), state)) {
    known.page.follow(state, options)
    return known.result
  }
  const view = known ?? createView(stage, state)
  view.result = draw(stage, view, state, options)
  return view.result
}

/** With `preserveAudio` the sound of a live page plays on after its picture has gone. */
export function releasePresentation(stage: HTMLElement, { preserveAudio = false } = {}): void {
  const view = views.get(stage)
  if (!view) return
  views.delete(stage)
  view.endTransition?.()
  view.before?.release(preserveAudio)
  view.page.release(preserveAudio)
}
