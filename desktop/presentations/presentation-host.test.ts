/*
 * Runs conversions and slide show orders against small shell scripts that stand in for
 * LibreOffice, PowerShell and taskkill. Each test puts its scripts in a fresh folder that is the
 * whole search path, and they write a result or note down what they were given. The tests with the
 * real LibreOffice put the true search path back first, and are skipped where it is missing. After
 * every test the temporary folder has to be empty, so each conversion is also checked for what it
 * leaves behind, even one that fails.
 */
import { execFile } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createArchive, openArchive } from '../../presentations/archive.ts'
import { hasOffice, makeDecks } from '../../testing/decks.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { makePng } from '../../testing/pptx.ts'
import { controlPowerPoint, convertPresentation, limit } from './presentation-host.ts'

/**
 * Read before any test replaces the variable; the tests with the real LibreOffice need it.
 */
const realPath = process.env.PATH
/**
 * The scripts never read the input, so its content does not matter.
 */
const deck = new Uint8Array([1, 2, 3])
const windows = { platform: 'win32', timeoutMs: 20_000 } as const

/** On the search path there is only what a test puts there. */
let programs: string
let temporary: string

beforeEach(() => {
  programs = temporaryFolder()
  temporary = temporaryFolder()
  vi.stubEnv('PATH', programs)
  vi.stubEnv('TMPDIR', temporary)
  // Otherwise a program or font setting of this machine could reach the conversion past the empty
  // search path.
  for (const name of ['HANXING_SOFFICE', 'ProgramFiles', 'ProgramFiles(x86)', 'FONTCONFIG_FILE'])
    vi.stubEnv(name, undefined)
})
afterEach(() => {
  vi.unstubAllEnvs()
  expect(readdirSync(temporary), 'left behind').toEqual([])
})

/**
 * The loop leaves the last argument in `input`, and `output` is that path without its extension:
 * `/x/deck.ppt` gives `/x/deck`. A name may contain folders, and adding the same name again
 * replaces the script. With nothing else on the search path, scripts have to use what the shell
 * has built in or full paths such as `/bin/sleep`.
 */
function addProgram(name: string, lines: string): string {
  const path = join(programs, name)
  mkdirSync(join(path, '..'), { recursive: true })
  writeFileSync(path, `#!/bin/sh\nfor input; do :; done\noutput="\${input%.*}"\n${lines}\n`, { mode: 0o755 })
  return path
}

/**
 * Decoding a real PDF as text garbles its binary parts, but the plain markers that the tests look
 * for survive.
 */
const convert = async (...args: Parameters<typeof convertPresentation>) =>
  Buffer.from(await convertPresentation(...args)).toString()

// The row above the limit asks for a PPTX from a PPTX, so the size is checked even where no
// conversion would be needed.
test.each([
  [deck, '.pptx', 'odp', '不支持的转换格式。'],
  [deck, '.pdf', 'pdf', '请选择不超过 80 MB 的 PPT 或 PPTX 文件。'],
  [new Uint8Array(), '.ppt', 'pdf', '请选择不超过 80 MB 的 PPT 或 PPTX 文件。'],
  [new Uint8Array(limit + 1), '.pptx', 'pptx', '请选择不超过 80 MB 的 PPT 或 PPTX 文件。'],
  [deck, '.pptx', 'pdf', '自动转换需要本机安装 LibreOffice（Windows 也可用 PowerPoint）。你也可以直接导入 PDF。'],
  [deck, '.ppt', 'pptx', '无法将旧版 PPT 转为 PPTX。'],
])('without a program the conversion %# says what is wrong', async (bytes, extension, output, message) => {
  await expect(convertPresentation(bytes, extension, output)).rejects.toThrow(message)
})

test('a PPTX that is wanted as such needs no program', async () => {
  // toBe compares identity: the very same array comes back, not a copy.
  expect(await convertPresentation(deck, '.pptx', 'pptx')).toBe(deck)
})

// For LibreOffice the start of the file decides, not the exit code. `%PDF-1` is accepted despite
// exit 3, while `<html>%PDF-` is refused because the marker comes too late.
test.each([
  ['nothing', 'exit 0', undefined],
  ['rubbish', 'echo "<html>%PDF-" > "$output.pdf"', undefined],
  ['a file, and then fails', 'printf %%PDF-1 > "$output.pdf"; exit 3', '%PDF-1'],
])('a program that writes %s', async (_, lines, written) => {
  vi.stubEnv('HANXING_SOFFICE', addProgram('chosen', lines))
  const converted = convert(deck, '.ppt')
  if (written) expect(await converted).toBe(written)
  else await expect(converted).rejects.toThrow('转换失败，请检查文件，或导出 PDF 后导入。')
})

test('a program that hangs is stopped, and the next one is tried', async () => {
  // exec lets sleep take over the shell's process number, so the number in `id` is that of the
  // program that hangs.
  vi.stubEnv('HANXING_SOFFICE', addProgram('chosen', `echo $$ > ${programs}/id; exec /bin/sleep 60`))
  addProgram('soffice', 'printf PK > "$output.pptx"')
  expect(await convert(deck, '.ppt', 'pptx', { platform: 'linux', timeoutMs: 2000 })).toBe('PK')
  expect(existsSync(`/proc/${readFileSync(join(programs, 'id'), 'utf8').trim()}`)).toBe(false)
})

test.each(['linux', 'win32'])(
  'whoever quits on %s during a conversion leaves neither the program nor its files behind',
  async platform => {
    // `runs` is written after `id`, so the host quits when the number is already on disk.
    const program = addProgram('chosen', `echo $$ > ${programs}/id; : > ${programs}/runs; exec /bin/sleep 60`)
    // The second argument is the process number. The pause shows whether the host waits for this
    // command: `ended` is there at its exit only if it did.
    addProgram('taskkill', `/bin/sleep 0.3; kill $2; : > ${programs}/ended`)
    const host = `
      const { existsSync } = await import('node:fs')
      const { convertPresentation } = await import(${JSON.stringify(new URL('presentation-host.ts', import.meta.url))})
      void convertPresentation(new Uint8Array(1), '.ppt', 'pdf', { platform: '${platform}', timeoutMs: 20_000 })
      setInterval(() => existsSync(${JSON.stringify(join(programs, 'runs'))}) && process.exit(), 50)`
    const env = { ...process.env, HANXING_SOFFICE: program }
    // The host is a process of its own, because process.exit would end the test run as well. It
    // inherits the stubbed folders, so its leftovers are noticed too.
    await promisify(execFile)(process.execPath, ['--input-type=module', '--eval', host], { env })
    // Windows would end the command together with the host.
    expect(existsSync(join(programs, 'ended'))).toBe(platform === 'win32')
    const id = readFileSync(join(programs, 'id'), 'utf8').trim()
    // A killed process can stay listed for a moment.
    await expect.poll(() => existsSync(`/proc/${id}`)).toBe(false)
  },
)

// First there is no PowerShell at all, then one that writes no PDF, and both times LibreOffice
// steps in. The third script puts the format it was given into its result, which proves that
// PowerPoint's file was taken.
test('on Windows PowerPoint converts, and LibreOffice when PowerPoint cannot', async () => {
  vi.stubEnv('ProgramFiles', programs)
  addProgram('LibreOffice/program/soffice.com', 'printf "%%PDF-office" > "$output.pdf"')
  expect(await convert(deck, '.pptx', 'pdf', windows)).toBe('%PDF-office')
  addProgram('powershell.exe', 'echo sorry > "$HANXING_PPT_OUTPUT"')
  expect(await convert(deck, '.pptx', 'pdf', windows)).toBe('%PDF-office')
  addProgram('powershell.exe', 'printf "%%PDF-$HANXING_PPT_FORMAT" > "$HANXING_PPT_OUTPUT"')
  expect(await convert(deck, '.pptx', 'pdf', windows)).toBe('%PDF-32')

  // Unlike with LibreOffice, a failing exit code spoils the result here, even though the file
  // starts like a PDF.
  addProgram('powershell.exe', 'printf "%%PDF-half" > "$HANXING_PPT_OUTPUT"; exit 1')
  addProgram('LibreOffice/program/soffice.com', 'exit 1')
  await expect(convert(deck, '.pptx', 'pdf', windows)).rejects.toThrow('转换失败，请检查文件')
})

test('on macOS the program is told where the fonts are', async () => {
  // The ampersand would break the XML of the font settings if it were not escaped.
  vi.stubEnv('HOME', '/Users/a&b')
  // The script copies the font settings behind a PDF marker, so they pass as a result and can be
  // read after the conversion has cleaned up.
  addProgram(
    'soffice',
    '{ printf %%PDF-; while read -r line; do echo "$line"; done < "$FONTCONFIG_FILE"; } > "$output.pdf"',
  )
  const fonts = await convert(deck, '.ppt', 'pdf', { platform: 'darwin', timeoutMs: 20_000 })
  expect(fonts).toContain('<dir>/Users/a&#38;b/Library/Fonts</dir>')
})

/**
 * Shorter than the 180 seconds of the tests, so that the conversion's own limit strikes first.
 */
const patient = { platform: 'linux', timeoutMs: 150_000 } as const

/** In each of the page's files the first text gives way to the second one. */
async function changeFirstPage(deck: string, changes: Record<string, [string, string]>): Promise<Uint8Array> {
  // Files are matched by their last name part, whatever folder they are in; those without a change
  // are copied as they are.
  const { entries, unpack } = openArchive(readFileSync(deck), () => {})
  const changed = createArchive()
  for (const [name, content] of unpack(entries.map(({ name }) => name))) {
    const change = changes[basename(name)]
    changed.add(
      name,
      change
        ? Buffer.from(
            Buffer.from(content)
              .toString()
              .replace(...change),
          )
        : content,
    )
  }
  return new Uint8Array(await changed.finish().arrayBuffer())
}

test.skipIf(!hasOffice)(
  'LibreOffice converts old files, and hidden pages with the others',
  async () => {
    vi.stubEnv('PATH', realPath)
    const [deck] = await makeDecks(['Midnightblue'], 'pptx')
    const hidden = await changeFirstPage(deck!, { 'slide1.xml': ['<p:sld ', '<p:sld show="0" '] })
    const [old] = await makeDecks(['Midnightblue'], 'ppt')
    // Both run at the same time, so they must not get in each other's way.
    const [pdf, pptx] = await Promise.all([
      convert(hidden, '.pptx', 'pdf', patient),
      convert(readFileSync(old!), '.ppt', 'pptx', patient),
    ])
    const pages = openArchive(hidden, () => {}).entries.filter(({ name }) => /slides\/slide\d+\.xml$/.test(name))
    // The word boundary keeps `/Pages`, the node that groups pages, out of the count. Equal
    // numbers mean that the hidden slide was exported too.
    expect(pdf.match(/\/Type\s*\/Page\b/g)).toHaveLength(pages.length)
    expect(pptx).toMatch(/^PK/)
  },
  180_000,
)

test.skipIf(!hasOffice)(
  'LibreOffice shows pictures that a file links from the own disk, and asks nobody for those on the web',
  async () => {
    vi.stubEnv('PATH', realPath)
    let asked = 0
    // Counts connections and never answers, so even an attempt that gets no further is noticed.
    const silent = createServer(() => {
      asked += 1
    }).listen(0, '127.0.0.1')
    onTestFinished(() => void silent.close())
    await once(silent, 'listening')
    const { port } = silent.address() as AddressInfo
    writeFileSync(join(programs, 'own.png'), makePng(4, 4, [9, 9, 9]))
    const addresses = ['http', 'https', 'ftp'].map(protocol => `${protocol}://127.0.0.1:${port}/a.png`)
    const links = [...addresses, pathToFileURL(join(programs, 'own.png')).href]
    const pictures = links.map(
      (_, index) =>
        `<p:pic><p:nvPicPr><p:cNvPr id="${900 + index}" name=""/><p:cNvPicPr/><p:nvPr/></p:nvPicPr><p:blipFill><a:blip r:link="link${index}"/></p:blipFill><p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="900000" cy="900000"/></a:xfrm><a:prstGeom prst="rect"/></p:spPr></p:pic>`,
    )
    const targets = links.map(
      (address, index) =>
        `<Relationship Id="link${index}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/image" Target="${address}" TargetMode="External"/>`,
    )
    const [deck] = await makeDecks(['Midnightblue'], 'pptx')
    // A picture names its link by id and the relationship holds the address, so both files have to
    // change together.
    const linked = await changeFirstPage(deck!, {
      'slide1.xml': ['</p:spTree>', `${pictures.join('')}</p:spTree>`],
      'slide1.xml.rels': ['</Relationships>', `${targets.join('')}</Relationships>`],
    })
    const pdf = await convert(linked, '.pptx', 'pdf', patient)
    expect(asked).toBe(0)
    // Of the four linked pictures, the one from the disk is in the PDF.
    expect(pdf.match(/\/Subtype\s*\/Image\b/g)).toHaveLength(1)
  },
  180_000,
)

/**
 * Holds shell syntax, quotes, a space and an extension in capitals, all of which must come through
 * unchanged.
 */
const sermon = join('/decks', `$(rm) "主日".PPTX`)

test('an order reaches PowerPoint as variables, never as part of the script', async () => {
  const order = '"$HANXING_PPT_ACTION $HANXING_PPT_PAGE $HANXING_PPT_FILE"'
  // The blanks around the 7 check that the answer is read as a number.
  addProgram('powershell.exe', `echo ${order} > ${programs}/order; echo "$@" > ${programs}/arguments; echo " 7 "`)
  expect(await controlPowerPoint(sermon, 'goto', 7, windows)).toBe(7)
  expect(readFileSync(join(programs, 'order'), 'utf8')).toBe(`goto 7 ${sermon}\n`)
  // Reversed to pick off the last argument, the encoded script; the options are then turned back
  // into their order.
  const [script = '', ...options] = readFileSync(join(programs, 'arguments'), 'utf8').trim().split(' ').reverse()
  expect(options.reverse()).toEqual(['-NoProfile', '-NonInteractive', '-EncodedCommand'])
  expect(Buffer.from(script, 'base64').toString('utf16le')).not.toContain('主日')
})

const noControl = '无法控制 PowerPoint 放映，请检查 PowerPoint 是否已安装、文件是否可打开，并关闭弹出的提示。'

// The first five orders are refused with messages of their own. For `next` the script prints a 3
// but exits with 1, so the number does not count; for `stop` it succeeds without printing
// anything, which is no answer either.
test.each([
  [sermon, 'next', 1, 'linux', '原生放映需要 Windows 桌面版和 Microsoft PowerPoint。'],
  ['/decks/sermon.pdf', 'start', 1, 'win32', '请选择 PPT 或 PPTX 文件。'],
  [sermon, 'quit', 1, 'win32', '无效的放映操作。'],
  [sermon, 'goto', 1.5, 'win32', '无效的放映操作。'],
  [sermon, 'goto', 0, 'win32', '无效的放映操作。'],
  [sermon, 'next', 1, 'win32', noControl],
  [sermon, 'stop', 1, 'win32', noControl],
] as const)('the order %#, which cannot be carried out, fails', async (file, action, page, platform, message) => {
  // Fails like a script that finds no show, or ends without a word.
  addProgram('powershell.exe', '[ "$HANXING_PPT_ACTION" = stop ] || { echo 3; exit 1; }')
  await expect(controlPowerPoint(file, action, page, { ...windows, platform })).rejects.toThrow(message)
})
