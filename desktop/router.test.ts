import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../testing/fake-host.ts'
import { createRouter, hymnPaths } from './router.ts'

const token = '0123abcd-0123-0123-0123-0123456789ab'

function openRouter(knownHymnAsset?: string) {
  const applicationDirectory = temporaryFolder()
  for (const file of [
    'index.html',
    'projection.html',
    'app.js',
    'main.cjs',
    'package.json',
    'assets/app-icon.png',
    'data/hymn-lyrics.json',
    'pdfjs/cmaps/GBK.bcmap',
    'pdfjs/wasm/jbig2_nowasm_fallback.js',
    'pdfjs/wasm/quickjs-eval.js',
  ]) {
    mkdirSync(join(applicationDirectory, file, '..'), { recursive: true })
    writeFileSync(join(applicationDirectory, file), `file ${file}`)
  }
  const router = createRouter({
    applicationDirectory,
    library: { handle: async request => new Response(`library ${request.method} ${await request.text()}`) },
    fileLibrary: { serve: async asked => new Response(`cloud ${asked}`) },
    contentRoutes: [
      {
        paths: hymnPaths,
        load: async (path, method, { localOnly }) =>
          path === knownHymnAsset ? new Response(`hymns ${method} ${path} ${localOnly}`) : undefined,
      },
    ],
  })
  return async (address: string, init?: RequestInit) => {
    const response = await router(new Request(address, init))
    return `${response.status} ${await response.text()}`
  }
}

test.each([
  ['hanxing://app', '200 file index.html'],
  ['hanxing://app/', '200 file index.html'],
  ['hanxing://app/projection.html?role=stage#receipt', '200 file projection.html'],
  ['hanxing://app/app.js', '200 file app.js'],
  ['hanxing://app/data/hymn-lyrics.json', '200 file data/hymn-lyrics.json'],
  ['hanxing://app/pdfjs/cmaps/GBK.bcmap', '200 file pdfjs/cmaps/GBK.bcmap'],
  ['hanxing://app/pdfjs/wasm/jbig2_nowasm_fallback.js', '200 file pdfjs/wasm/jbig2_nowasm_fallback.js'],
  ['hanxing://other/app.js', '404 Not found'],
  ['https://app/app.js', '404 Not found'],
  ['hanxing://app/App.js', '404 Not found'],
  ['hanxing://app/sub/app.js', '404 Not found'],
  ['hanxing://app/main.cjs', '404 Not found'],
  ['hanxing://app/package.json', '404 Not found'],
  ['hanxing://app/assets/app-icon.png', '404 Not found'],
  ['hanxing://app/pdfjs/wasm/quickjs-eval.js', '404 Not found'],
  ['hanxing://app/pdfjs/cmaps/..%2f..%2fpackage.json', '404 Not found'],
  ['hanxing://app/local-hymns/new/1.png', '404 Not found'],
])('%s answers %s', async (address, answer) => {
  expect(await openRouter()(address)).toBe(answer)
})

test('the library hears its own pages only', async () => {
  const ask = openRouter()
  const post = (headers: Record<string, string>) =>
    ask('hanxing://app/storage', { method: 'POST', body: 'request', headers })
  expect(await post({})).toBe('200 library POST request')
  expect(await post({ Origin: 'hanxing://app' })).toBe('200 library POST request')
  expect(await post({ Origin: 'https://elsewhere.example' })).toBe('403 ')
  expect(await ask('hanxing://app/storage/asset?id=1')).toBe('200 library GET ')
})

test('an import link is read with GET alone', async () => {
  const ask = openRouter()
  expect(await ask(`hanxing://app/cloud-library-file/${token}`)).toBe(`200 cloud ${token}`)
  expect(await ask(`hanxing://app/cloud-library-file/${token}`, { method: 'POST' })).toBe('404 Not found')
  expect(await ask(`hanxing://app/cloud-library-file/${token.toUpperCase()}`)).toBe('404 Not found')
})

test('the hymn loader comes before the shipped files and downloads unless the page asks for local copies', async () => {
  const lyrics = 'data/hymn-lyrics.json'
  expect(await openRouter(lyrics)(`hanxing://app/${lyrics}`)).toBe(`200 hymns GET ${lyrics} false`)
  const score = 'local-hymns/new/1.png'
  const ask = openRouter(score)
  expect(await ask(`hanxing://app/${score}?local=1`, { method: 'HEAD' })).toBe(`200 hymns HEAD ${score} true`)
  expect(await ask(`hanxing://app/${score}?local=true`)).toBe(`200 hymns GET ${score} false`)
})
