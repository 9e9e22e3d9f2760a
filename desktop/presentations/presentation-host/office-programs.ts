// LibreOffice as a converter: where it may be, and one run of it in a folder of its own.
import { spawn, spawnSync } from 'node:child_process'
import { mkdir, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'

/** How long a program that was asked to end may take before it is ended. */
const graceMs = 5000

export interface OfficeRun {
  /** Takes the output. */
  folder: string
  /** The address of the folder for all that the program keeps for itself. */
  profile: string
  input: string
  filter: string
  env: NodeJS.ProcessEnv
  platform: NodeJS.Platform
  timeoutMs: number
}

/** The places to try, in their order. */
export function officePrograms(platform: NodeJS.Platform): Set<string> {
  const { HANXING_SOFFICE = '', ProgramFiles, 'ProgramFiles(x86)': programFiles32 } = process.env
  const programs = [HANXING_SOFFICE]
  if (platform === 'darwin') programs.push('/Applications/LibreOffice.app/Contents/MacOS/soffice')
  for (const folder of [ProgramFiles, programFiles32]) {
    if (folder) programs.push(join(folder, 'LibreOffice', 'program', 'soffice.com'))
  }
  programs.push(platform === 'win32' ? 'soffice.com' : 'soffice')
  return new Set(programs.filter(program => program))
}

const escapeXml = (text: string) => text.replace(/[&<>]/g, character => `&#${character.charCodeAt(0)};`)

/**
 * A program that breaks off leaves its temporary files lying: they belong in the folder too. On macOS LibreOffice
 * finds the system's Chinese fonts only when it is told where they are.
 */
export async function officeEnvironment(folder: string, platform: NodeJS.Platform): Promise<NodeJS.ProcessEnv> {
  const environment = { ...process.env, TMPDIR: folder, TMP: folder, TEMP: folder }
  if (platform !== 'darwin' || process.env.FONTCONFIG_FILE) return environment
  const folders = ['/System/Library/Fonts', '/System/Library/Fonts/Supplemental', '/Library/Fonts']
  const fonts = [...folders, join(homedir(), 'Library/Fonts')].map(path => `<dir>${escapeXml(path)}</dir>`)
  const prefer = (generic: string, font: string) =>
    `<alias><family>${generic}</family><prefer><family>${font}</family></prefer></alias>`
  const file = join(folder, 'fonts.conf')
  await writeFile(
    file,
    `<?xml version="1.0"?>
<!DOCTYPE fontconfig SYSTEM "fonts.dtd">
<fontconfig>
${fonts.join('\n')}
<cachedir>${escapeXml(join(folder, 'font-cache'))}</cachedir>
${prefer('sans-serif', 'Heiti SC')}
${prefer('serif', 'Songti SC')}
</fontconfig>
`,
  )
  return { ...environment, FONTCONFIG_FILE: file }
}

/**
 * To a version later than its last one LibreOffice would first draw hundreds of test pictures, which takes several times
 * as long as most files. Pictures that a file links from the web would tell their owner who opens it, and a silent server
 * would hold the conversion: they are asked of a proxy that isn't there, at an address that Windows too refuses at once.
 */
const settings: [path: string, name: string, value: string | number][] = [
  ['Setup/Product', 'ooSetupLastVersion', '999.0'],
  ['Inet/Settings', 'ooInetProxyType', 2],
  ['Inet/Settings', 'ooInetNoProxy', ''],
  ...['HTTP', 'HTTPS', 'FTP'].flatMap((protocol): typeof settings => [
    ['Inet/Settings', `ooInet${protocol}ProxyName`, '0.0.0.0'],
    ['Inet/Settings', `ooInet${protocol}ProxyPort`, 1],
  ]),
]

/** Makes LibreOffice's own folder. */
export async function makeOfficeProfile(folder: string): Promise<string> {
  const profile = join(folder, 'profile')
  await mkdir(join(profile, 'user'), { recursive: true })
  const items = settings.map(
    ([path, name, value]) =>
      `<item oor:path="/org.openoffice.${path}"><prop oor:name="${name}" oor:op="fuse"><value>${value}</value></prop></item>`,
  )
  await writeFile(
    join(profile, 'user/registrymodifications.xcu'),
    `<?xml version="1.0" encoding="UTF-8"?>
<oor:items xmlns:oor="http://openoffice.org/2001/registry">
${items.join('\n')}
</oor:items>
`,
  )
  return pathToFileURL(profile).href
}

/** Runs the program to its end, whatever comes of it; false when there is no such program. */
export async function runOffice(program: string, run: OfficeRun): Promise<boolean> {
  const output = ['--convert-to', run.filter, '--outdir', run.folder]
  const timers: NodeJS.Timeout[] = []
  try {
    await new Promise((resolve, reject) => {
      const child = spawn(program, [`-env:UserInstallation=${run.profile}`, '--headless', ...output, run.input], {
        env: run.env,
        stdio: 'ignore',
        windowsHide: true,
      })
      // Asked to end, LibreOffice ends its second process too, which does the work; killed, it leaves it running.
      // On Windows there is no asking, but a command that ends a whole family.
      const hidden = { stdio: 'ignore', windowsHide: true } as const
      const family = () => ['/pid', String(child.pid), '/t', '/f']
      const stop = () => {
        if (run.platform !== 'win32') return child.kill()
        spawn('taskkill', family(), hidden).on('error', () => child.kill())
      }
      // With this process Windows ends what it has started: the command, and the parent by which that finds the others.
      const stopAtExit = () => {
        if (run.platform === 'win32') spawnSync('taskkill', family(), { ...hidden, timeout: graceMs })
        else child.kill()
      }
      child
        .on('error', reject)
        // It must not outlive this process, and ends before its folder is removed.
        .on('spawn', () => process.prependListener('exit', stopAtExit))
        .on('exit', () => {
          process.off('exit', stopAtExit)
          resolve(undefined)
        })
      timers.push(
        setTimeout(stop, run.timeoutMs),
        setTimeout(() => child.kill('SIGKILL'), run.timeoutMs + graceMs),
      )
    })
    return true
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'ENOENT'
  } finally {
    for (const timer of timers) clearTimeout(timer)
  }
}
