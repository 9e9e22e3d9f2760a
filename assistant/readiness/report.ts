// Draws what a check has found: the summary, the problems with their repairs, and the clips to try.

import { t } from '../../common/i18n.ts'
import { button, element, renderIcon } from '../../common/ui-actions.ts'
import { describeBy } from '../panel/row-parts.ts'
import { groupIssues, type Issue, type Repair, type ScanResult } from './scan.ts'
import type { Clip } from './trial.ts'

/**
 * `results` gives the count of playable items and the clips to try, `issues` the list of problems.
 * Nothing here compares the two, so whoever builds a report keeps them in step.
 */
export interface Report {
  flowName: string
  results: readonly ScanResult[]
  issues: readonly Issue[]
  /** Problems of the screens. */
  blocking: number
}

/**
 * `tryOut` also gets the row it was pressed in, as the trial puts its player there.
 */
export interface ReportActions {
  repair(issue: Issue, repair: Repair): void
  tryOut(clip: Clip, row: HTMLElement): void
}

/**
 * The record names each `Repair`, so a new kind without a label doesn't compile. The texts go
 * through `t` only when a button is drawn.
 */
const repairLabels: Readonly<Record<Repair, string>> = {
  update: '查看更新',
  download: '下载歌谱',
  replace: '替换素材',
  locate: '定位流程项',
}

/** Other buttons have the same name: assistive technology reads the line after it. */
function actionRow(text: string, action?: HTMLButtonElement): HTMLElement {
  const row = element('li')
  const line = element('span', 'readiness-line', text)
  row.append(line)
  if (!action) return row
  describeBy(action, [line])
  row.append(action)
  return row
}

function disclosure(title: string, rows: readonly HTMLElement[]): HTMLDetailsElement {
  const details = element('details')
  const list = element('ul')
  list.append(...rows)
  details.append(element('summary', '', title), list)
  return details
}

/**
 * Full marks for the items aren't enough: with 5/5 playable and one blocking problem of the
 * screens, the state is still `attention`.
 */
function drawSummary({ flowName, results, issues, blocking }: Report): HTMLElement {
  const isReady = !issues.length && !blocking
  const summary = element('div', 'readiness-summary')
  summary.dataset.state = isReady ? 'ready' : 'attention'
  const mark = element('span')
  renderIcon(mark, isReady ? 'check' : 'info')
  const playable = results.filter(({ issue }) => !issue).length
  const details = `${flowName} · ${t('本机可播放 · {0}/{1} 项', [playable, results.length])}`
  summary.append(
    mark,
    element('strong', '', isReady ? t('本场已备齐') : t('本场尚未备齐')),
    element('small', '', details),
  )
  return summary
}

function drawIssues(issues: readonly Issue[], { repair }: ReportActions): HTMLElement {
  const rows = groupIssues(issues).map(group => {
    // A group exists only because an issue fell into it, so the first is always there.
    const first = group[0]!
    const { repair: way } = first
    // An issue without a repair passes `undefined` on and gets a row without a button. For a
    // group, the button hands over its first issue alone.
    const row = actionRow(first.message, way && button(t(repairLabels[way]), () => repair(first, way)))
    if (group.length > 1) row.firstElementChild!.after(element('small', '', t('重复 {0} 次', [group.length])))
    return row
  })
  // This counts issues, not rows: two that read the same make one row but add 2 here.
  const details = disclosure(t('查看问题 · {0} 项', [issues.length]), rows)
  details.open = true
  return details
}

function drawTrials(clips: readonly Clip[], { tryOut }: ReportActions): HTMLElement {
  const rows = clips.map(clip => {
    // The callback may name `row` before it is assigned, because it runs only at a click.
    const row = actionRow(
      clip.title,
      button(t('试播'), () => tryOut(clip, row)),
    )
    return row
  })
  return disclosure(t('试播本机音视频 · {0} 项', [clips.length]), rows)
}

/**
 * The summary comes first and is always drawn; a section with nothing to list is left out.
 */
export function drawReport(report: Report, actions: ReportActions): HTMLElement[] {
  const { issues, results } = report
  const playable = results.flatMap(({ item, issue }) => (issue ? [] : item))
  const clips = playable.filter((item): item is Clip => item.kind === 'audio' || item.kind === 'video')
  return [
    drawSummary(report),
    ...(issues.length ? [drawIssues(issues, actions)] : []),
    ...(clips.length ? [drawTrials(clips, actions)] : []),
  ]
}
