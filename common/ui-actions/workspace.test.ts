/*
 * Opens two workspaces over a console with one button, closes them in turn, and compares what is
 * visible and focused at each stage. The whole sequence runs inside the page, and the three
 * snapshots are checked together at the end.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as actions from '../ui-actions.ts'

declare const part: typeof actions

test('a workspace covers the console, which comes back when the last one closes', async () => {
  const { page } = await openPart('common/ui-actions.ts', {
    css: pageStyles,
    html: `<main id="console-content"><button id="opener">编辑</button></main>
      ${['chooser', 'editor'].map(id => `<section id="${id}" class="slide-workspace" hidden><h2>${id}</h2><p style="height: 2000px"></p></section>`).join('')}`,
  })
  const seen = await page.evaluate(() => {
    const opener = part.$('#opener')
    const [chooser, editor] = [part.$('#chooser'), part.$('#editor')]
    // `console` heeds the style's visibility, while `width` shows that the hidden button keeps its
    // layout.
    const look = () => ({
      console: opener.checkVisibility({ visibilityProperty: true }),
      width: opener.offsetWidth > 0,
      marked: document.body.classList.contains('slide-workspace-open'),
      focus: document.activeElement?.textContent,
    })
    // Works only because `close` is announced after the body has lost its class: a button still
    // hidden could not take the focus.
    editor.addEventListener('close', () => opener.focus())

    part.openWorkspace(editor)
    editor.scrollTop = 500
    part.openWorkspace(chooser)
    const both = look()
    part.closeWorkspace(chooser)
    // Opening it again while it is shown brings the focus back and resets the scroll from 500 to
    // 0.
    part.openWorkspace(editor)
    const one = { ...look(), scrolled: editor.scrollTop }
    part.closeWorkspace(editor)
    return { both, one, none: look() }
  })
  expect(seen).toEqual({
    both: { console: false, width: true, marked: true, focus: 'chooser' },
    one: { console: false, width: true, marked: true, focus: 'editor', scrolled: 0 },
    none: { console: true, width: true, marked: false, focus: '编辑' },
  })
})
