// The first start on a computer: the real set-up in a clone of its own, on stand-ins for npm, build and Electron.
import { execFile, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, join, relative, resolve } from 'node:path'
import { zipSync } from 'fflate'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { processes } from '../testing/processes.ts'
import { buildIfChanged, builtFile, startProgram } from '../testing/program.ts'

const root = resolve(import.meta.dirname, '..')
const packages = join(root, 'node_modules')
/**
 * Read from the installed package, so that the archive's name and its path on the mirror follow
 * when Electron is updated.
 */
const { version } = JSON.parse(readFileSync(join(packages, 'electron/package.json'), 'utf8'))
const archive = `electron-v${version}-linux-${process.arch}.zip`

// Tells its process, group and session, and what it was started with.
const program = '#!/bin/sh\necho "$(cut -d" " -f1,5,6 /proc/$$/stat) $*"\n'
const executable = { os: 3, attrs: 0o100755 << 16 }
const electron = zipSync({ electron: [Buffer.from(program), executable] })

let clone: string
/** What the proxy was asked for. */
let asked: string[]

/**
 * One server plays both parts, the mirror with its single file and the proxy, so no test reaches
 * the internet.
 */
const server = createServer((request, response) => {
  if (request.url === `/mirror/v${version}/${archive}`) response.end(electron)
  else response.writeHead(404).end()
})
// For an https address a client asks its proxy for a tunnel with CONNECT, and the url is then host
// and port, as in github.com:443. Node hands over the bare socket here, so the refusal is written
// by hand.
server.on('connect', (request, socket) => {
  asked.push(request.url ?? '')
  socket.end('HTTP/1.1 502 Bad Gateway\r\n\r\n')
})

beforeEach(async () => {
  // Port 0 lets the system choose a free one, which `launch` reads back from the server.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  asked = []
  clone = mkdtempSync(join(tmpdir(), 'clone-'))
  const put = (path: string, content: string) => {
    mkdirSync(join(clone, path, '..'), { recursive: true })
    writeFileSync(join(clone, path), content)
  }
  cpSync(join(root, 'scripts'), join(clone, 'scripts'), { recursive: true, filter: path => !path.endsWith('.ts') })
  put('package.json', '{ "type": "module" }')
  put('package-lock.json', '{}')
  // An empty script ends with code 0, so it passes for an install that went well.
  put('npm.js', '')
  put('refused.node', '')
  put('scripts/texts/download.ts', 'process.exit(1)')
  // The type annotation makes this fail on a Node that can't strip types, and the printed path
  // tells which Node ran it.
  put('scripts/build-pages.ts', `const by: string = process.execPath; console.log('built by', by)`)

  // All packages but the project's Node, as on a system for which there is none.
  mkdirSync(join(clone, 'node_modules/electron'), { recursive: true })
  for (const name of readdirSync(packages)) {
    // Names with a leading dot stay out too: a linked `.prepared` would make the clone look
    // prepared before its first start.
    if (!/^(node|electron|\..*)$/.test(name)) symlinkSync(join(packages, name), join(clone, 'node_modules', name))
  }
  // Copied, since Node follows a linked script to its real place, where it would find the real
  // package's files beside it and not the checksums written below.
  for (const name of ['install.js', 'package.json']) {
    cpSync(join(packages, 'electron', name), join(clone, 'node_modules/electron', name))
  }
  const checksums = { [archive]: createHash('sha256').update(electron).digest('hex') }
  put('node_modules/electron/checksums.json', JSON.stringify(checksums))
})

afterEach(async () => {
  // `close` calls back only when the connections have ended, so those left open are cut first.
  server.closeAllConnections()
  await new Promise(resolve => server.close(resolve))
  rmSync(clone, { recursive: true, force: true })
})

interface Ended {
  code: number
  output: string
}

/**
 * Runs the real start script in the clone. `env` is spread last and so wins over the settings,
 * while `flags` go before the script, as options of Node itself.
 */
function launch(platform: string, env: Record<string, string> = {}, ...flags: string[]) {
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // Imported before the start script, so that this already sees the other platform when it first
  // looks.
  const pretend = `data:text/javascript,Object.defineProperty(process, 'platform', { value: '${platform}' })`
  const settings = {
    PATH: process.env.PATH,
    HOME: clone,
    TMPDIR: clone,
    npm_execpath: join(clone, 'npm.js'),
    HTTPS_PROXY: address,
    ELECTRON_MIRROR: `${address}/mirror/`,
    // The Windows here refuses what has no certificate.
    ...(platform === 'win32' && { NAPI_RS_NATIVE_LIBRARY_PATH: join(clone, 'refused.node') }),
    ...env,
  }
  const args = [...flags, '--import', pretend, 'scripts/start.mjs', 'velarion://workspace/quick']
  const { promise: ended, resolve } = Promise.withResolvers<Ended>()
  const started = execFile(process.execPath, args, { cwd: clone, env: settings }, (error, stdout, stderr) => {
    // Resolves for failures too, so that tests compare the exit code and needn't catch: a start
    // that refuses gives code 1, one without an error 0.
    resolve({ code: Number(error?.code ?? 0), output: stdout + stderr })
  })
  return { started, ended }
}

const start = (...how: Parameters<typeof launch>): Promise<Ended> => launch(...how).ended

const isPrepared = () => existsSync(join(clone, 'node_modules/.prepared'))

test("on a Mac the first start fetches Electron from the mirror, and the program outlives the start's terminal", async () => {
  const { code, output } = await start('darwin', { LANG: 'zh_TW.UTF-8' })
  expect(output).toContain(`built by ${process.execPath}`)
  expect(output).toContain('岚光投影已啟動，可以關閉這個視窗。')
  // Nothing asked of the proxy means that the archive came from the mirror.
  expect([code, isPrepared(), asked]).toEqual([0, true, []])

  const log = () => readFileSync(join(clone, 'build/program.log'), 'utf8')
  // The start may be over before the program has written its line, hence the polling.
  await expect.poll(log).toContain('\n')
  const [id, group, session, ...launchArguments] = log().trim().split(' ')
  // A process that leads its own group and session isn't tied to the terminal of the start.
  expect([group, session]).toEqual([id, id])
  expect(launchArguments).toEqual([clone, 'velarion://workspace/quick'])
})

test('of starts at the same time one installs, after what a killed one had begun', async () => {
  // Leaves an x for each install that begins, then blocks until `online` exists. It also gives up
  // when `npm.js` is gone, so that none keeps waiting after the clone is removed.
  const installer = `import { appendFileSync, existsSync } from 'node:fs'
    appendFileSync('installed', 'x')
    while (existsSync('npm.js') && !existsSync('online')) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20)`
  writeFileSync(join(clone, 'npm.js'), installer)
  const installed = () => existsSync(join(clone, 'installed')) && readFileSync(join(clone, 'installed'), 'utf8')
  const { started: killed } = launch('darwin')
  await expect.poll(installed).toBe('x')
  // SIGKILL leaves no chance to tidy up, so the next starts meet whatever this one held.
  killed.kill('SIGKILL')
  await once(killed, 'exit')

  const starts = [launch('darwin', { LANG: 'en' }), launch('darwin', { LANG: 'en' })]
  let said = ''
  for (const { started } of starts) {
    started.stderr!.on('data', text => {
      said += text
    })
  }
  await expect.poll(() => said.match(/Another window is preparing/g)?.length).toBe(2)
  writeFileSync(join(clone, 'online'), '')
  const ended = await Promise.all(starts.map(({ ended }) => ended))
  // One x is from the killed start, the other from just one of the two that followed.
  expect([ended.map(({ code }) => code), installed()]).toEqual([[0, 0], 'xx'])
})

test.each([
  [
    'without a Node that runs the sources',
    'darwin',
    'en',
    {},
    ['--no-strip-types'],
    'Install Node.js 24 or newer',
    false,
  ],
  ['without Electron', 'darwin', 'ko', { ELECTRON_MIRROR: '' }, [], 'Electron을 내려받지 못했습니다.', true],
  ['where Windows refuses native code', 'win32', 'zh_CN', {}, [], '智能应用控制', true],
])('%s the start ends with a sentence', async (_, platform, language, env, flags, sentence, prepared) => {
  const { code, output } = await start(platform, { LANG: language, ...env }, ...flags)
  expect(output).toContain(sentence)
  // No line of a stack trace: the user sees a sentence only.
  expect(output).not.toMatch(/^ +at /m)
  expect([code, isPrepared()]).toEqual([1, prepared])
  // With the mirror's name empty the download turns to GitHub, and the proxy notes the attempt.
  // The other cases never get to a tunnel.
  expect(asked).toEqual(sentence.startsWith('Electron') ? ['github.com:443'] : [])
})

test('what the Finder leaves in a folder that it has shown stops no build', () => {
  cpSync(root, clone, {
    recursive: true,
    // Compares paths relative to the root, so only the top folders of these names are left out,
    // and one called `build` deeper down is still copied.
    filter: path => !/^(node_modules|build|\.git)$/.test(relative(root, path)),
  })
  // The one package that pages load as it is must lie in the clone.
  const served = join(clone, 'node_modules/fflate')
  // Removes the link, not the package behind it, so that the copy lands in the clone.
  rmSync(served)
  cpSync(join(packages, 'fflate'), served, { recursive: true })
  for (const folder of ['', 'new']) writeFileSync(join(clone, 'data/hymn-scores', folder, '.DS_Store'), '')
  const build = ['scripts/build-pages.ts', '--for-tests']
  expect(spawnSync(process.execPath, build, { cwd: clone, encoding: 'utf8' })).toMatchObject({ stderr: '', status: 0 })
})

// A first start runs on whatever Node the system has, which may be too old to be the host's own.
const { PATH = '' } = process.env
/**
 * npm puts `node_modules/.bin` folders in front of PATH, where the project's own Node could be
 * found instead of the system's.
 */
const folders = PATH.split(delimiter).filter(folder => !folder.includes('node_modules'))
const systemNode = folders.map(folder => join(folder, 'node')).find(existsSync)

test.skipIf(!systemNode)('a second start hands over to the first, which ends when its npm is ended', async () => {
  buildIfChanged()
  mkdirSync(join(clone, 'build'))
  symlinkSync(builtFile('main-chromium.mjs'), join(clone, 'build/main-chromium.mjs'))
  symlinkSync(join(packages, 'node'), join(clone, 'node_modules/node'))
  // The closing `true` keeps the shell from replacing itself with Node, so a shell stands between,
  // as under npm, and the start must notice by its changed parent that npm is gone.
  const started = await startProgram({
    command: ['sh', '-c', `'${systemNode}' '${clone}/scripts/start.mjs'; true`],
    env: { npm_execpath: join(clone, 'npm.js') },
  })
  onTestFinished(() => started.close())
  await started.console()
  // Marks where the output stands, so that only what the second start causes is looked at.
  const { length } = started.errors()
  await started.launch()
  expect(started.errors().slice(length)).toContain('Already running: handed over to it')
  expect(started.errors().slice(length)).not.toContain('running headless')
  await started.kill()
  await expect.poll(() => processes(started.user)).toEqual([])
})
