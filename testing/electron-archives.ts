// Electron's archives as the packer fetches them, with next to nothing in them: programs that can be packed and signed.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { type Zippable, zipSync } from 'fflate'
import { Data, NtExecutable, NtExecutableResource, Resource } from 'resedit'

const root = resolve(import.meta.dirname, '..')
/**
 * The archive names carry the version of the installed Electron package, so they follow when that
 * package changes.
 */
const { version } = JSON.parse(readFileSync(join(root, 'node_modules/electron/package.json'), 'utf8'))
const english = { lang: 1033, codepage: 1200 }

function windowsProgram(): Buffer {
  // Neither 32-bit nor a library: an empty 64-bit program. Icon and version strings first go into
  // resource entries in memory; only `outputResource` puts them into the program, so it has to run
  // before `generate`.
  const program = NtExecutable.createEmpty(false, false)
  const resources = NtExecutableResource.from(program)
  const { icons } = Data.IconFile.from(readFileSync(join(root, 'assets/app-icon.ico')))
  Resource.IconGroupEntry.replaceIconsForResource(resources.entries, 1, english.lang, [icons[0]!.data])
  const strings = [{ ...english, values: { ProductName: 'Electron', CompanyName: 'GitHub, Inc.' } }]
  Resource.VersionInfo.create(english.lang, {}, strings).outputToResourceEntries(resources.entries)
  resources.outputResource(program)
  return Buffer.from(program.generate())
}

const textBytes = 0x4000
/**
 * The signature starts 16 bytes after the first segment's end, at 0x4000 + 0x10 = 0x4010, and with
 * its 0x20 bytes the file ends at 0x4030.
 */
const codeBytes = textBytes + 0x10
const oldSignatureBytes = 0x20

/** Two segments and the place of a signature, as Apple's linker leaves them. */
function macProgram(kind: 'program' | 'library'): Buffer {
  const bytes = Buffer.alloc(codeBytes + oldSignatureBytes)
  // Writes consecutive little-endian 32-bit words. A 64-bit field takes two of them, low half
  // first, hence the zeros after sizes and offsets.
  const put = (at: number, ...values: number[]) => {
    for (const [position, value] of values.entries()) bytes.writeUInt32LE(value, at + position * 4)
  }
  // The 64-bit Mach-O header names arm64, then type 2 for a program or 6 for a library, and three
  // load commands in 160 bytes: 72 + 72 + 16. These numbers must change along with the commands
  // below.
  put(0, 0xfeedfacf, 0x100000c, 0, kind === 'program' ? 2 : 6, 3, 160)
  put(32, 0x19, 72)
  bytes.write('__TEXT', 40)
  put(56, 0, 0, textBytes, 0, 0, 0, textBytes, 0)
  put(104, 0x19, 72)
  bytes.write('__LINKEDIT', 112)
  // The last segment has to reach the end of the file, signature included: 0x4030 - 0x4000 = 0x30
  // bytes from offset 0x4000.
  put(128, textBytes, 0, 0x4000, 0, textBytes, 0, codeBytes + oldSignatureBytes - textBytes, 0)
  put(176, 0x1d, 16, codeBytes, oldSignatureBytes)
  return bytes
}

const information = (more = '') =>
  Buffer.from(
    `<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>
      <key>CFBundleIdentifier</key><string>com.github.Electron</string>${more}</dict></plist>`,
  )

/**
 * Marked as made on Unix, an entry keeps its file mode in the upper 16 bits of `attrs`. Mode
 * 0o120755 makes it a symbolic link, whose content is the target path.
 */
const link = (target: string): Zippable[string] => [Buffer.from(target), { os: 3, attrs: 0o120755 << 16 }]
const runnable = (bytes: Buffer): Zippable[string] => [bytes, { os: 3, attrs: 0o100755 << 16 }]

function macFiles(): Zippable {
  const contents = 'Electron.app/Contents'
  const framework = `${contents}/Frameworks/Electron Framework.framework`
  const helpers = ['', ' (GPU)', ' (Plugin)', ' (Renderer)'].flatMap(kind => {
    const name = `Electron Helper${kind}`
    const folder = `${contents}/Frameworks/${name}.app/Contents`
    return [
      [`${folder}/Info.plist`, information()],
      [`${folder}/MacOS/${name}`, runnable(macProgram('program'))],
    ]
  })
  // The framework's links resolve in two steps: `Resources` leads to `Versions/Current/Resources`,
  // and `Current` leads to `A`.
  return {
    [`${contents}/Info.plist`]: information('<key>CFBundleIconFile</key><string>electron.icns</string>'),
    [`${contents}/PkgInfo`]: Buffer.from('APPL????'),
    [`${contents}/MacOS/Electron`]: runnable(macProgram('program')),
    [`${contents}/Resources/electron.icns`]: Buffer.from('icns'),
    [`${contents}/Resources/ko.lproj/`]: Buffer.from(''),
    [`${framework}/Electron Framework`]: link('Versions/Current/Electron Framework'),
    [`${framework}/Resources`]: link('Versions/Current/Resources'),
    [`${framework}/Versions/Current`]: link('A'),
    [`${framework}/Versions/A/Electron Framework`]: runnable(macProgram('library')),
    [`${framework}/Versions/A/Helpers/crash_handler`]: runnable(macProgram('program')),
    [`${framework}/Versions/A/Libraries/libffmpeg.dylib`]: runnable(macProgram('library')),
    [`${framework}/Versions/A/Resources/Info.plist`]: information(),
    [`${framework}/Versions/A/Resources/ko.lproj/locale.pak`]: Buffer.from('ko'),
    ...Object.fromEntries(helpers),
  }
}

export function writeElectronArchives(folder: string): void {
  const windows = { 'electron.exe': windowsProgram(), 'resources/default_app.asar': Buffer.from('') }
  mkdirSync(folder, { recursive: true })
  for (const [platform, files] of Object.entries({ win32: windows, darwin: macFiles() })) {
    // Both processors get the same files, so two platforms give four archives.
    for (const processor of ['x64', 'arm64']) {
      writeFileSync(join(folder, `electron-v${version}-${platform}-${processor}.zip`), zipSync(files))
    }
  }
}
