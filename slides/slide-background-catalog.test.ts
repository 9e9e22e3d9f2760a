/*
 * Checks that the pictures named by both catalogs exist on disk and are files the desktop program
 * serves.
 */
import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { isServedFile } from '../desktop/app-files.ts'
import { imageBackgrounds } from './slide-background-catalog.ts'
import { publicTemplates } from './slide-template-catalog.ts'

test('every background and template has its picture', () => {
  // The set counts a shared picture once: the backgrounds alone name 17, so templates may add
  // none.
  const images = new Set([...imageBackgrounds, ...publicTemplates].map(({ image }) => `assets/${image}`))
  expect(images.size).toBe(17)
  const missing = [...images].filter(
    path => !isServedFile(path) || !existsSync(resolve(import.meta.dirname, '..', path)),
  )
  expect(missing).toEqual([])
})
