/*
 * Opens the badge's module in a real page and calls its one function through `part`, on a single
 * span that all steps share. Each step overwrites what the step before left there.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as badge from './reminder-badge.ts'

declare const part: typeof badge

test('the reminder badge counts what waits and what shows', async () => {
  const { page } = await openPart('common/widgets/reminder-badge.ts', {
    css: pageStyles,
    html: '<span id="badge"></span>',
  })
  const badge = page.locator('#badge')
  const render = (count: number, active?: boolean) =>
    page.evaluate(([count, active]) => part.renderReminderBadge(document.querySelector('#badge')!, count, active), [
      count,
      active,
    ] as const)
  await render(3)
  await expect.poll(() => badge.innerText()).toBe('3')
  expect(await badge.getAttribute('aria-label')).toBe('3 项待执行')
  // Nothing waits, but an active reminder counts as at least one: max(0, 1) is 1.
  await render(0, true)
  await expect.poll(() => badge.innerText()).toBe('1')
  expect(await badge.getAttribute('aria-label')).toBe('提醒中，1 项提醒')
  await render(0)
  expect(await badge.isVisible()).toBe(false)
})
