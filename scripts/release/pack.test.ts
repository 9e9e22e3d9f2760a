/*
 * Packs a tiny program with prepared Electron archives, unpacks the zips that come out and checks
 * the files that a user would get. The slow work is done once, before the tests, which then only
 * read from one temporary folder: the zips lie in `release`, and what they held lies beside it in
 * a folder for each system. The Mac signature is checked by reading its bytes and computing the
 * digests again, without the code that signs.
 */
import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { extract } from '@electron-internal/extract-zip'
import { NtExecutable, NtExecutableResource, Resource } from 'resedit'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { writeElectronArchives } from '../../testing/electron-archives.ts'
import { packPrograms } from './pack.ts'

const name = '岚光投影'
const main = 'build/main.cjs'
const systems = ['darwin-arm64', 'darwin-x64', 'win32-arm64', 'win32-x64']

let folder: string
/**
 * Each zip holds a single folder with the product's name, so a path goes through the system and
 * then that name.
 */
const unpacked = (system: string, ...path: string[]) => join(folder, system, name, ...path)

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'release-'))
  const program = join(folder, 'program')
  mkdirSync(join(program, 'build'), { recursive: true })
  writeFileSync(join(program, 'package.json'), JSON.stringify({ productName: name, version: '1.2.3', main }))
  writeFileSync(join(program, main), 'the host')
  writeElectronArchives(join(folder, 'electron'))
  for (const file of await packPrograms(program, join(folder, 'release'), join(folder, 'electron'))) {
    // `velarion-1.2.3-darwin-arm64.zip` gives `darwin-arm64`: the lookahead rejects earlier pairs
    // such as `3-darwin`, which `.zip` doesn't follow.
    await extract(file, { dir: join(folder, /\w+-\w+(?=\.zip$)/.exec(file)![0]) })
  }
})
afterAll(() => rmSync(folder, { recursive: true, force: true }))

test('there is a file for each system, with the program in it', () => {
  const files = readdirSync(join(folder, 'release'))
  // The version in these names is that of the project's package.json, not the 1.2.3 of the packed
  // program, so other figures have to fit too. A work folder left behind would add an `undefined`
  // to the list and fail the test.
  expect(files.map(file => /^velarion-[\d.]+-(.*)\.zip$/.exec(file)?.[1])).toEqual(systems)
  for (const system of systems) {
    const resources = system.startsWith('darwin') ? `${name}.app/Contents/Resources` : 'resources'
    expect(readFileSync(unpacked(system, resources, 'app', main), 'utf8'), system).toBe('the host')
  }
})

test.each(['win32-x64', 'win32-arm64'])('the program for %s has the name, the maker and the icon', system => {
  const { entries } = NtExecutableResource.from(NtExecutable.from(readFileSync(unpacked(system, `${name}.exe`))))
  const [version] = Resource.VersionInfo.fromEntries(entries)
  // The texts are kept by language and code page, so the first such pair is looked up before its
  // values can be read.
  const [language] = version!.getAllLanguagesForStringValues()
  expect(version!.getStringValues(language!)).toMatchObject({
    CompanyName: 'Velarion',
    FileDescription: name,
    ProductName: name,
    ProductVersion: '1.2.3',
  })
  expect(Resource.IconGroupEntry.fromEntries(entries)[0]!.icons.length).toBeGreaterThan(1)
})

/**
 * Of the two Mac programs this is the one that gets signed, so the tests of the signature read
 * here.
 */
const contents = (...path: string[]) => unpacked('darwin-arm64', `${name}.app/Contents`, ...path)
const framework = 'Frameworks/Electron Framework.framework'

test('the program for a Mac has name, icon, languages and links, and can run', () => {
  const information = readFileSync(contents('Info.plist'), 'utf8')
  for (const text of [name, 'com.velarion.console', '1.2.3', 'velarion']) {
    expect(information).toContain(`<string>${text}</string>`)
  }
  expect(readFileSync(contents('Resources/electron.icns')).length).toBeGreaterThan(10_000)
  // The language folder is empty, and a zip that records files alone would lose it.
  expect(readdirSync(contents('Resources/ko.lproj'))).toEqual([])
  // The mask drops the bits for the kind of file and leaves the rights, which have to come through
  // the zip for the program to start.
  expect(statSync(contents('MacOS', name)).mode & 0o777).toBe(0o755)
  // `readlinkSync` throws on anything but a link, so a copy in its place would fail here as well.
  expect(readlinkSync(contents(framework, 'Versions/Current'))).toBe('A')
  expect(readlinkSync(contents(framework, 'Resources'))).toBe('Versions/Current/Resources')
})

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest()

/** Checks the signature at the end of a stand-in program against its pages, as a Mac does. Answers what it says. */
function readSignature(file: string) {
  const bytes = readFileSync(file)
  // This holds where the command for the signature begins at byte 176: its offset of the signature
  // stands 8 bytes further, as `signProgram` reads it. That offset is also the length of the
  // signed code.
  const code = bytes.subarray(0, bytes.readUInt32LE(184))
  const signature = bytes.subarray(code.length)
  // After the container's mark, length and count, 12 bytes, comes the index: a kind at 12 and an
  // offset at 16, which is the directory's. The length read from the directory includes its own 8
  // bytes of mark and length.
  const start = signature.readUInt32BE(16)
  const directory = signature.subarray(start, start + signature.readUInt32BE(start + 4))
  // Slots from 0 are pages. Negative ones lie just before them: -1 is the description, -2 the
  // requirements and -3 the list of files.
  const digest = (slot: number) => {
    const at = directory.readUInt32BE(16) + slot * 32
    return directory.subarray(at, at + 32).toString('hex')
  }
  const pages = directory.readUInt32BE(28)
  // The last page may be short: 10,000 bytes make 3 pages, the third of 1,808 bytes, and
  // `subarray` ends there by itself.
  expect(pages).toBe(Math.ceil(code.length / 4096))
  for (let page = 0; page < pages; page++) {
    expect(digest(page)).toBe(sha256(code.subarray(page * 4096, (page + 1) * 4096)).toString('hex'))
  }
  return { own: sha256(directory).subarray(0, 20), information: digest(-1), resources: digest(-3) }
}

/** What the list in a bundle says of a file: its digest, or that of the signature of the program that it is. */
function listed(folder: string, path: string): string | undefined {
  // The older list `files` sorts before `files2`, so splitting here keeps its digests out of the
  // search.
  const list = readFileSync(join(folder, '_CodeSignature/CodeResources'), 'utf8').split('<key>files2</key>')[1]!
  // Takes the first data after the key, so the path has to be one whose entry holds data. A path
  // that isn't listed gives `undefined`.
  const [, entry] = list.split(`<key>${path}</key>`)
  return entry && /<data>\s*(\S+)/.exec(entry)?.[1]
}

test("an Apple Mac finds every file of the program signed, and an Intel Mac's program stays as it was", () => {
  const helper = `Frameworks/${name} Helper (GPU).app`
  const inner = [
    { folder: contents(), program: `MacOS/${name}`, information: 'Info.plist' },
    { folder: contents(helper, 'Contents'), program: `MacOS/${name} Helper (GPU)`, information: 'Info.plist' },
    { folder: contents(framework, 'Versions/A'), program: 'Electron Framework', information: 'Resources/Info.plist' },
  ].map(({ folder, program, information }) => {
    const signature = readSignature(join(folder, program))
    expect(signature.information).toBe(sha256(readFileSync(join(folder, information))).toString('hex'))
    expect(signature.resources).toBe(sha256(readFileSync(join(folder, '_CodeSignature/CodeResources'))).toString('hex'))
    return signature.own.toString('base64')
  })
  // The first of the three is the application itself, which no list names. The other two have to
  // be listed with the digest of their own signature, not with one of their files.
  expect([listed(contents(), helper), listed(contents(), framework)]).toEqual(inner.slice(1))

  const library = contents(framework, 'Versions/A')
  const crashHandler = readSignature(join(library, 'Helpers/crash_handler')).own.toString('base64')
  expect(listed(library, 'Helpers/crash_handler')).toBe(crashHandler)
  for (const [folder, path] of [
    [contents(), `Resources/app/${main}`],
    [library, 'Resources/ko.lproj/locale.pak'],
    [library, 'Libraries/libffmpeg.dylib'],
  ] as const) {
    expect(listed(folder, path)).toBe(sha256(readFileSync(join(folder, path))).toString('base64'))
  }
  // The program can't be listed, as its signature holds the digest of this very list. The rules
  // leave out the other two, and `Info.plist` is covered by a digest in the signature.
  for (const path of ['Info.plist', 'PkgInfo', `MacOS/${name}`]) expect(listed(contents(), path)).toBeUndefined()
  expect(existsSync(unpacked('darwin-x64', `${name}.app/Contents/_CodeSignature`))).toBe(false)
})
