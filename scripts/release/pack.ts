// Packs the program with Electron for each system, so that the user's computer needs nothing else.
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { packager } from '@electron/packager'
import { type ServiceConfiguration, serviceConfiguration } from '../../desktop/service-config.ts'
import description from '../../package.json' with { type: 'json' }
import { buildScript } from '../build-host.ts'
import { electronMissing, say, stop } from '../say.mjs'
import { addLicenses } from './licenses.ts'
import { signBundle } from './sign.ts'
import { zipFolder } from './zip.ts'

const root = resolve(import.meta.dirname, '../..')
const electron = join(root, 'node_modules/electron')
const readJson = (file: string) => JSON.parse(readFileSync(join(electron, file), 'utf8'))

const { name, productName, version, main } = description
const maker = 'Velarion'
const bundleId = 'com.velarion.console'

/** Puts what the program consists of into a folder. It gets no variables there, so the addresses are built in. */
export async function gatherProgram(
  folder: string,
  { origin, userGuideUrl }: Pick<ServiceConfiguration, 'origin' | 'userGuideUrl'>,
  built = root,
): Promise<void> {
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ name, productName, version, main }))
  for (const path of ['assets/app-icon.png', 'build/app', 'build/bridge.cjs', 'build/storage-worker.cjs']) {
    // Maps are for those who have the sources.
    cpSync(join(built, path), join(folder, path), { recursive: true, filter: file => !file.endsWith('.js.map') })
  }
  addLicenses(join(built, 'build/app'), join(folder, 'build/app'))
  const settings = {
    'process.env.HANXING_SERVICE_ORIGIN': JSON.stringify(origin),
    'process.env.HANXING_GUIDE_URL': JSON.stringify(userGuideUrl),
  }
  await buildScript('desktop/main.ts', join(folder, main), settings)
}

/**
 * Makes a file for each system in the folder and answers their paths. Electron is fetched where no folder holds its
 * archives.
 */
export async function packPrograms(program: string, target: string, electronArchives?: string): Promise<string[]> {
  mkdirSync(target, { recursive: true })
  const work = mkdtempSync(join(target, 'work-'))
  try {
    const folders = await packager({
      dir: program,
      out: work,
      tmpdir: join(work, 'tmp'),
      quiet: true,
      // Windows keeps neither the links of a Mac program nor its rights.
      platform: process.platform === 'win32' ? ['win32'] : ['win32', 'darwin'],
      arch: ['x64', 'arm64'],
      electronVersion: readJson('package.json').version,
      electronZipDir: electronArchives,
      download: { checksums: readJson('checksums.json') },
      asar: false,
      asarIntegrityDigest: false,
      prune: false,
      icon: join(root, 'assets/app-icon'),
      appBundleId: bundleId,
      protocols: [{ name: productName, schemes: [serviceConfiguration.linkScheme] }],
      win32metadata: { CompanyName: maker },
    })
    return folders.map(folder => {
      const system = basename(folder).slice(productName.length + 1)
      if (system === 'darwin-arm64') signBundle(join(folder, `${productName}.app`))
      const file = join(target, `velarion-${version}-${system}.zip`)
      writeFileSync(file, zipFolder(folder, productName))
      return file
    })
  } finally {
    rmSync(work, { recursive: true, force: true })
  }
}

if (import.meta.main) {
  const { origin, userGuideUrl } = serviceConfiguration
  const { HANXING_SERVICE_ORIGIN, HANXING_GUIDE_URL } = process.env
  // What is wrong with an address has been told.
  if ((HANXING_SERVICE_ORIGIN && !origin) || (HANXING_GUIDE_URL && !userGuideUrl)) process.exit(1)
  const program = join(root, 'build/release-program')
  const target = join(root, 'build/release')
  for (const folder of [program, target]) rmSync(folder, { recursive: true, force: true })
  process.on('exit', () => rmSync(program, { recursive: true, force: true }))
  await gatherProgram(program, serviceConfiguration)
  try {
    for (const file of await packPrograms(program, target)) console.log(file)
  } catch (error) {
    // What the fetch throws: no answer, nothing there, or something else such as a guest network's login page.
    if (!/^(fetch failed|Response code|Generated checksum)/.test(String((error as Error).message))) throw error
    console.error(String(error))
    stop(electronMissing)
  }
  if (!origin) say('没有设置 HANXING_SERVICE_ORIGIN，所以发布的程序没有账号功能。')
}
