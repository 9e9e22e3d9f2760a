/*
 * Drives the page rail in a real browser page and checks what ends up in the session, the focus
 * and the layout. A test opens a stored document from a list of titles, whose letters name the
 * groups, then acts by mouse, keys or direct calls inside the page. The small helpers above the
 * tests find cards and groups or read state back. Because the view settles after the action, most
 * results are polled, and a plain expect follows where a poll or a wait has already settled
 * things. The browser page is shared, so its window size outlasts a single step.
 */
import { expect, test } from 'vitest'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { openStored, order, page, press, shareEditor } from '../testing/shared-editor.ts'

/**
 * Exists in the browser page alone, so it may be used just inside callbacks that page.evaluate
 * runs there.
 */
declare const part: EditorParts

shareEditor()

/** The groups that hold the pages. */
const groupsOf = () =>
  page.evaluate(() => part.session.model!.slides.map(({ groupId = '-' }: Slide) => groupId).join(' '))
const current = () => page.evaluate(() => part.session.slide()?.title)
/**
 * The text of a focused card is its number in the document and its title, such as "3 · a3", so
 * this shows position and page at once.
 */
const focusedText = () => page.evaluate(() => document.activeElement?.textContent?.trim())
const cards = () => page.locator('.slide-thumbnail-card')
/**
 * The text matches as a substring: among 120 pages "a11" would also find a110, and an action on
 * several matches fails. Choose titles that occur in one card.
 */
const card = (title: string) => cards().filter({ hasText: title })
const group = (id: string) => page.locator(`.slide-group-header[data-group-id="${id}"]`)
const status = () => page.locator('#slide-editor-status').textContent()

/** Takes the entry of the group's menu. */
async function choose(id: string, label: string): Promise<void> {
  await group(id).locator('.slide-group-more').click()
  // Without exact, the name would match as a substring and could find a longer entry too.
  await page.getByRole('menuitem', { name: label, exact: true }).click()
}

test('a stored document opens on its first group, where keys and clicks only move the mark', async () => {
  await openStored('a1 a2 a3 a4 a5 a6 b1')
  expect(await cards().allTextContents()).toEqual(['1 · a1', '2 · a2', '3 · a3', '4 · a4', '5 · a5', '6 · a6'])
  // Taken before any key is pressed, to find out later whether this very element is still in use.
  const handle = await cards().nth(4).elementHandle()
  await card('a1').click()
  // Down moves by a row, not by a card: from a1 to a5 is four places, the width of the grid here.
  await page.keyboard.press('ArrowDown')
  await expect.poll(current).toBe('a5')
  // The element must be the same one as before and have the focus, which shows that moving the
  // mark didn't build the cards anew.
  expect(await handle!.evaluate(kept => kept.isConnected && kept === document.activeElement)).toBe(true)
  // Four places on from a5 there is no card among the six. End must still reach the last one
  // afterwards.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('End')
  await expect.poll(current).toBe('a6')

  // It would put a text on a page that nobody sees.
  const addText = page.getByRole('button', { name: '文字', exact: true })
  expect(await addText.isDisabled()).toBe(true)
  // A double click leaves the group's pages for the canvas, where adding a text makes sense again.
  await card('a2').dblclick()
  await expect.poll(() => page.locator('#slide-editor-preview').isVisible()).toBe(true)
  expect(await addText.isEnabled()).toBe(true)
  expect(await current()).toBe('a2')
  // The page reached on the canvas counts on the way back: a2 was opened, the next one is a3, and
  // the focus must land on a3.
  await press('下一页')
  await press('返回组内页面')
  await expect.poll(focusedText).toBe('3 · a3')
})

test('Escape in the menu of a group leaves the focus on its row, also where the row is short', async () => {
  await openStored('a1 b1')
  const window = page.viewportSize()!
  // The second width lies below the 640 pixels at which the rail turns narrow.
  for (const width of [window.width, 560]) {
    await page.setViewportSize({ width, height: window.height })
    await group('b').click({ button: 'right' })
    await page.keyboard.press('Escape')
    // The row itself or a button in it may hold the focus, so contains is asked and not equality.
    expect(await group('b').evaluate(row => row.contains(document.activeElement))).toBe(true)
  }
  await page.setViewportSize(window)
})

test('undo leads to the page that was changed', async () => {
  await openStored('a1 a2 a3')
  await card('a3').dblclick()
  await page.evaluate(() => {
    part.session.change(() => {
      part.session.slide()!.body = '新'
    })
    // Leaves a3 after its change, so that undo has to come back from a1 and not merely stay where
    // it is.
    part.selectPage(0)
  })
  await press('撤销操作')
  await expect.poll(current).toBe('a3')
})

test('after undo a key goes to the marked page', async () => {
  await openStored('a1 a2 a3 a4')
  await card('a2').click()
  await page.keyboard.press('Delete')
  // Moves the mark off the place of the deleted page, so undo has to bring back the mark as well
  // as the page.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Control+z')
  // The next key goes to whatever has the focus, so the test waits until a2 has it again.
  // Otherwise Delete could hit another page.
  await expect.poll(focusedText).toBe('2 · a2')
  await page.keyboard.press('Delete')
  await expect.poll(() => cards().allTextContents()).toEqual(['1 · a1', '2 · a3', '3 · a4'])
})

test('the current page is in sight after the way back to its group, and after undo', async () => {
  const titles = Array.from({ length: 60 }, (_, number) => `a${number}`)
  await openStored(titles.join(' '))
  const isInSight = (title: string) =>
    expect
      .poll(() =>
        page.evaluate(title => {
          const card = document.querySelector('.slide-thumbnail-card[aria-current]')!
          const list = document.querySelector('#slide-page-list')!.getBoundingClientRect()
          const { top, bottom } = card.getBoundingClientRect()
          // Scrolling ends at whole pixels.
          return card.textContent?.endsWith(title) && top > list.top - 1 && bottom < list.bottom + 1
        }, title),
      )
      .toBe(true)
  await card('a0').dblclick()
  // The titles count from a0, so position 50 is a50. It is chosen while the canvas is shown, and
  // the list has to scroll to it on the way back.
  await page.evaluate(() => part.selectPage(50))
  await press('返回组内页面')
  await isInSight('a50')

  // Takes a50 out, and Home then scrolls to the far end. Undo must restore the page and bring its
  // card into sight again.
  await page.keyboard.press('Delete')
  await page.keyboard.press('Home')
  await isInSight('a0')
  await page.keyboard.press('Control+z')
  await isInSight('a50')
})

test('an empty group lets the commands for a page rest and takes the next new one', async () => {
  // The groups are given by name since no title starts with b, which leaves that group empty.
  await openStored('a1 a2 c1', ['a', 'b', 'c'])
  await card('a2').click()
  await group('b').locator('.slide-group-toggle').click()
  await page.getByText('此分组暂无页面。').waitFor()
  // An empty group has no page to make current, so the session keeps a2 although b is selected.
  // The commands below must not act on that hidden page.
  expect(await current()).toBe('a2')
  for (const name of ['copy', 'up', 'down', 'remove']) {
    expect(await page.locator(`#slide-${name}`).isDisabled(), name).toBe(true)
  }
  expect(await page.locator('#slide-page-more').isVisible()).toBe(false)
  await press('新建幻灯片')
  await page.locator('#slide-editor-preview').waitFor()
  // The new page is third, between a2 and c1, since pages stand in the order of their groups.
  expect(await groupsOf()).toBe('a a b c')
  // Each group comes back to its own page.
  await group('a').locator('.slide-group-toggle').click()
  await expect.poll(current).toBe('a2')
})

test('a new group gets the next free number and can be renamed', async () => {
  await openStored('a1 b1')
  await page.evaluate(() => {
    // The names become 3 for a and 4 for b. With two groups the search starts at 3, finds 3 and 4
    // taken and ends at 5.
    for (const [index, group] of part.session.model!.groups!.entries()) group.name = `默认分组 ${index + 3}`
  })
  await press('新建分组')
  await expect.poll(focusedText).toContain('默认分组 5')

  await choose('b', '重命名分组')
  const name = page.getByRole('textbox', { name: '分组名称' })
  const save = page.getByRole('button', { name: '保存名称' })
  // The first is the name that b has already, the second is blank. Neither can be saved.
  for (const refused of ['默认分组 4', '  ']) {
    await name.fill(refused)
    expect(await save.isDisabled(), refused).toBe(true)
  }
  await name.fill(' 回应 ')
  await name.press('Enter')
  await group('b').getByText('回应').waitFor()
  // A single undo brings the old name back, so renaming is one step.
  await press('撤销操作')
  await group('b').getByText('默认分组 4').waitFor()
})

test.each([
  { id: 'default', left: 'a a a', why: 'the default group gives its pages to the first other one' },
  { id: 'a', left: 'default default default', why: 'any other gives them to the default group' },
])('a group can go without its pages: $why', async ({ id, left }) => {
  await openStored('a1 a2 a3', ['default', 'a'])
  await page.evaluate(() => {
    // The titles put all three pages into a. Moving the first gives both groups pages, so either
    // removal has something to hand over.
    part.session.model!.slides[0]!.groupId = 'default'
  })
  await choose(id, '删除分组，保留页面')
  await expect.poll(groupsOf).toBe(left)
  expect(await group(id).count()).toBe(0)
})

test('a group goes with its pages after a question, but never the last page', async () => {
  // Group c has no pages. Once a is gone, b holds the last ones, and c being left doesn't make its
  // removal possible.
  await openStored('a1 b1 b2', ['a', 'b', 'c'])
  await choose('a', '删除分组及页面')
  await page.getByText('将删除「a」分组及其中的 1 页。').waitFor()
  await page.keyboard.press('Escape')
  // Opening the menu of a again works only if Escape left the group in place.
  await choose('a', '删除分组及页面')
  await page.getByRole('alertdialog').getByRole('button', { name: '删除分组及页面' }).click()
  await expect.poll(order).toBe('b1 b2')
  await choose('b', '删除分组及页面')
  await page.getByRole('alertdialog').getByRole('button', { name: '删除分组及页面' }).click()
  await expect.poll(status).toBe('文档至少保留一页。')
  expect(await order()).toBe('b1 b2')
})

test('an answer for a document that is no longer open is dropped, and a second question waits for nobody', async () => {
  await openStored('a1 b1')
  await choose('b', '重命名分组')
  // The question for the new name is still open, so another one is answered with null at once
  // instead of queueing up.
  expect(await page.evaluate(() => part.askGroup({ title: '', action: '' }))).toBe(null)
  // The same titles are opened again, so b exists here too and a late answer would find a group to
  // rename.
  await openStored('a1 b1')
  await page.getByRole('textbox', { name: '分组名称' }).fill('回应')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  // The name b is followed directly by the count "1 页", so the text shows that the name is
  // unchanged.
  expect(await group('b').textContent()).toContain('b1 页')
})

test('pages and groups are put in order by dragging', async () => {
  await openStored('a1 a2 a3 b1 c1')
  // A drop lands on the middle of the target unless a position is given. The middle doesn't count
  // as passed, so the page comes before the target.
  await card('a3').dragTo(card('a1'))
  await expect.poll(order).toBe('a3 a1 a2 b1 c1')
  await card('a3').dragTo(card('a2'))
  await expect.poll(order).toBe('a1 a3 a2 b1 c1')
  const { width } = (await card('a2').boundingBox())!
  // Nine pixels from the right edge lies in the second half of the card, which puts a1 after a2.
  await card('a1').dragTo(card('a2'), { targetPosition: { x: width - 9, y: 9 } })
  await expect.poll(order).toBe('a3 a2 a1 b1 c1')
  const { height } = (await page.locator('#slide-page-list').boundingBox())!
  // Low in the list, below the cards, counts as the end of the group: a3 follows a1, but stays
  // ahead of b1.
  await card('a3').dragTo(page.locator('#slide-page-list'), { targetPosition: { x: 30, y: height - 9 } })
  await expect.poll(order).toBe('a2 a1 a3 b1 c1')
  await card('a3').dragTo(card('a2'))
  await card('a1').dragTo(card('a3'))
  await expect.poll(order).toBe('a1 a3 a2 b1 c1')
  await card('a1').dragTo(group('b'))
  await expect.poll(groupsOf).toBe('a a b b c')
  // The view follows the page into b. There a1 stands before b1, as it did in the document, and is
  // the third page after a3 and a2.
  await expect.poll(focusedText).toBe('3 · a1')
  await group('c').dragTo(group('a'))
  await expect.poll(order).toBe('c1 a3 a2 a1 b1')

  // Starts the history afresh, so that undo is enabled afterwards only if one of the three drags
  // below recorded a step. They drop a page on itself, a page on its own group and a group on
  // itself.
  await page.evaluate(() => part.session.startHistory())
  await page.evaluate(() => part.session.captureCheckpoint())
  await card('a1').dragTo(card('a1'))
  await card('a1').dragTo(group('b'))
  await group('a').dragTo(group('a'))
  expect(await order()).toBe('c1 a3 a2 a1 b1')
  expect(await page.getByRole('button', { name: '撤销操作' }).isDisabled()).toBe(true)
})

test.each([1440, 640])('among many groups a new one is whole in sight, %i pixels wide', async width => {
  const usual = page.viewportSize()!
  await page.setViewportSize({ width, height: 700 })
  // Twenty groups of one letter each, of which only a has a page.
  await openStored('a1', [...'abcdefghijklmnopqrst'])
  await press('新建分组')
  const place = () =>
    page.locator('.slide-group-header[data-active]').evaluate(row => {
      const list = row.parentElement!.getBoundingClientRect()
      const { bottom, right } = row.getBoundingClientRect()
      const name = row.querySelector('.slide-group-toggle > :nth-child(2)')!
      // One pixel of tolerance allows for fractions. The name needs some width of its own, as a
      // row can be whole while its name is squeezed to nothing.
      return { isWhole: bottom < list.bottom + 1 && right < list.right + 1, canBeRead: name.clientWidth > 40 }
    })
  await expect.poll(place).toEqual({ isWhole: true, canBeRead: true })
  await page.setViewportSize(usual)
})

test('narrow and wide windows fold pages and groups each for themselves', async () => {
  const rail = page.locator('#slide-editor-pages')
  const toggle = page.getByRole('button', { name: '目录' })
  await openStored('a1 a2')
  await card('a1').dblclick()
  await toggle.click()
  await rail.waitFor({ state: 'hidden' })
  expect(await toggle.getAttribute('title')).toBe('展开目录')

  // The wide window was folded just now, yet the rail shows again: 640 still counts as narrow, and
  // groups start unfolded there.
  await page.setViewportSize({ width: 640, height: 900 })
  await rail.waitFor()
  await page.evaluate(() => {
    part.requestClose()
    // A document without groups uses the third flag, which starts folded, so the rail hides
    // without a click.
    part.openQuick(null)
  })
  await rail.waitFor({ state: 'hidden' })
  await toggle.click()
  await rail.waitFor()
})

test('the next page is in reach at any width, however many pages there are', async () => {
  // The high page number makes the label of the heading long, which leaves less room for the
  // button.
  await openStored(Array.from({ length: 120 }, (_, index) => `a${index + 1}`).join(' '))
  await card('a111').dblclick()
  const heading = page.locator('.slide-canvas-area > .slide-area-heading')
  // The last two widths stand on either side of the limit at which the rail turns narrow.
  for (const width of [1440, 1000, 901, 720, 641, 640]) {
    await page.setViewportSize({ width, height: 900 })
    const [next, room] = await Promise.all([page.locator('#slide-next-page').boundingBox(), heading.boundingBox()])
    // Right edge against right edge: the button may touch the end of the heading but not stick
    // out.
    expect(next!.x + next!.width, `at ${width} px`).toBeLessThanOrEqual(room!.x + room!.width)
  }
})
