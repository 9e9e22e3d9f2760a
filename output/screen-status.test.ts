/*
 * Pins down the words and the action that the operator gets for a given state of the screens,
 * calling the functions with plain objects and no page. One full set of facts serves the status
 * table, and each row overrides what differs. The other two tests set the connected displays
 * against the saved selection.
 */
import { expect, test } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import { connectionText, type OutputFacts, outputStatusText, screenTargets } from './screen-status.ts'

const page: LiveState = { kind: 'quick-page', title: '欢迎', text: '', frameId: 'f' }
/**
 * Both screens show the page here. The spread below is shallow, so a row that gives desktopState
 * replaces it whole, targetIds included.
 */
const onAir: OutputFacts = {
  desktopState: { status: 'visible', targetIds: [1, 2] },
  live: page,
  shown: 2,
  intended: 2,
  delivering: false,
  describe: () => '欢迎',
}

test.each<[string, Partial<OutputFacts>, [state: string, status: string, action?: string, content?: string]]>([
  ['minimised', { desktopState: { status: 'minimized', targetIds: [1] } }, ['idle', '投影已收起', 'resume']],
  ['opening', { desktopState: { status: 'opening', targetIds: [1] } }, ['idle', '正在连接大屏']],
  ['closed', { desktopState: { status: 'closed', targetIds: [1] } }, ['idle', '投影窗口未打开', 'open']],
  [
    'closed without a display',
    { desktopState: { status: 'closed', targetIds: [] } },
    ['idle', '投影窗口未打开', 'settings'],
  ],
  ['nothing live', { live: undefined }, ['idle', '大屏待播']],
  ['black', { live: { kind: 'black', frameId: 'b' } }, ['idle', '大屏待播']],
  ['the last passage was taken away', { live: { kind: 'scripture', groups: [], frameId: 'p' } }, ['idle', '大屏待播']],
  ['nobody shows it', { shown: 0 }, ['warning', '等待大屏确认', 'settings']],
  ['nobody shows it yet', { shown: 0, delivering: true }, ['warning', '等待大屏确认']],
  ['one of two shows it', { shown: 1 }, ['warning', '部分屏幕未确认 · 1/2 块', 'settings', '欢迎']],
  ['all show it', {}, ['live', '大屏正在显示', undefined, '欢迎']],
])('output status: %s', (_, facts, [state, status, action, content = '']) => {
  // toEqual passes over undefined keys, so a result without an action matches a row that names
  // none.
  expect(outputStatusText({ ...onAir, ...facts })).toEqual({ state, status, action, content })
})

test('an unplugged screen keeps its saved name and its role', () => {
  const display = { id: 1, name: '会堂', width: 1920, height: 1080, console: false, primary: false, number: 1 }
  const selection = [
    { id: 1, name: '旧名' },
    { id: 7, name: '讲台' },
  ]
  // Screen 1 takes its connected name over the saved one; 7 is known from the selection alone; 8
  // is in neither list, so its number serves as the name, and without a role it counts as
  // audience.
  const targets = screenTargets({ displays: [display], selection, roles: { 7: 'stage' } }, [1, 7, 8], id => id === 1)
  expect(targets).toEqual([
    { id: 1, name: '会堂', role: '主投影', connected: true, confirmed: true },
    { id: 7, name: '讲台', role: '舞台提示', connected: false, confirmed: false },
    { id: 8, name: '8', role: '主投影', connected: false, confirmed: false },
  ])
})

test('closed windows name the chosen screens only when none of them is there', () => {
  const selection = [
    { id: 1, name: '会堂（1920 × 1080）' },
    { id: 7, name: '讲台' },
  ]
  // The default replaces undefined only, so an explicit null goes through to connectionText, which
  // then counts no screen as missing.
  const label = (targetIds: number[], chosen: typeof selection | null = selection) =>
    connectionText({ version: '', status: 'closed', displays: [], visible: [], targetIds, selection: chosen }).label
  expect([label([]), label([1]), label([], null)]).toEqual(['已断开：会堂、讲台', '投影窗口未打开', '投影窗口未打开'])
})
