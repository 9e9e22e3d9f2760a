/*
 * Puts a record that holds a file, and a preference, into the library client inside a browser
 * page, then reads both back there.
 */
import { afterAll, expect, test } from 'vitest'
import { closeBrowser, openPart } from '../testing/browser.ts'

afterAll(closeBrowser)

interface StoragePage {
  part: typeof import('./storage.ts')
}

test('records, files and preferences come back', async () => {
  const { page, errors, close } = await openPart('desktop/storage.ts')
  const result = await page.evaluate(async () => {
    const { storage, localState } = (window as unknown as StoragePage).part
    await storage.write(access =>
      access.put('mediaLists', 'a', { n: 1, file: new File(['hello'], 'a.txt', { type: 'text/plain' }) }),
    )
    const { n, file } = (await storage.get('mediaLists', 'a')) as { n: number; file: File }
    localState.setItem('hanxing-x', 'y')
    // The file's text is read inside the page because `evaluate` hands back only plain values; a
    // preference that was never set must answer null.
    return [n, file.name, await file.text(), localState.getItem('hanxing-x'), localState.getItem('other')]
  })
  expect(result).toEqual([1, 'a.txt', 'hello', 'y', null])
  expect(errors).toEqual([])
  await close()
})
