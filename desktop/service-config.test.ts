import { expect, test, vi } from 'vitest'
import { readGuideUrl, readServiceOrigin } from './service-config.ts'

test.each([
  ['https://service.example', 'https://service.example'],
  ['https://service.example:8443/', 'https://service.example:8443'],
  ['http://127.0.0.1:8080', 'http://127.0.0.1:8080'],
  ['http://service.example', ''],
  ['http://127.0.0.1.example', ''],
  ['https://name:secret@service.example', ''],
  ['https://service.example/path', ''],
  ['service.example', ''],
])('the address %s of the account service counts as "%s"', (address, origin) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(readServiceOrigin(address)).toBe(origin)
  // The address itself may hold a password.
  expect(log.mock.calls.flat().join()).not.toContain('example')
  expect(log).toHaveBeenCalledTimes(origin ? 0 : 1)
  log.mockRestore()
})

test.each([
  ['https://church.example', 'https://church.example/'],
  ['https://church.example/guide?page=1#start', 'https://church.example/guide?page=1#start'],
  ['http://church.example/guide', ''],
  ['file:///guide.html', ''],
  ['church.example/guide', ''],
])('the address %s of the user guide counts as "%s"', (address, url) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(readGuideUrl(address)).toBe(url)
  expect(log).toHaveBeenCalledTimes(url ? 0 : 1)
  log.mockRestore()
})
