// Reaches into the running console: its operations and its state, for what no workspace can do yet.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import type { operations } from '../console/operations.ts'
import type { shell } from '../console/shell-state.ts'

export interface ConsoleParts {
  operations: typeof operations
  shell: typeof shell
}

/** Loads the console again with its parts as the global `parts`, and waits until it has started. */
export async function exposeConsole(page: Page): Promise<void> {
  const code = readFileSync(resolve(import.meta.dirname, '../build/app/app.js'), 'utf8')
  await page.route('**/app.js', route =>
    route.fulfill({
      contentType: 'text/javascript; charset=utf-8',
      body: `${code}\nwindow.parts = { operations, shell }\n`,
    }),
  )
  await page.reload()
  await page.waitForFunction('window.parts')
}
