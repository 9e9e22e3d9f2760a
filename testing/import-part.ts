// The import as one module for tests, with converters that the test decides on.
import { openPdf } from '../common/ui-actions/pdf.ts'
import { type ImportedDocument, importEditable } from '../presentations/presentation-import.ts'
import { validateSlideDocument } from '../slides/slide-objects.ts'
import { startPdfWorkers } from './pdf-workers.ts'

export { startPdfWorkers }

await startPdfWorkers()

export interface GivenFile {
  name: string
  /** In base 64, like the conversions. */
  content: string
}

export interface ImportRun {
  document?: ImportedDocument
  error?: string
  progress: string[]
}

const load = async (content: string) => (await fetch(`data:application/octet-stream;base64,${content}`)).blob()

/** Each channel full or empty. */
function colorAt(bitmap: ImageBitmap, x: number, y: number): string {
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.drawImage(bitmap, -x, -y)
  const channels = [...context.getImageData(0, 0, 1, 1).data].slice(0, 3)
  return `#${channels.map(value => (value < 128 ? '0' : 'f')).join('')}`
}

/** A picture is told by the colour in its middle, and by that of its corner where it is another one. */
async function describeFile(file: Blob): Promise<string> {
  if (!file.type.startsWith('image/')) return file.type
  const bitmap = await createImageBitmap(file)
  const middle = colorAt(bitmap, Math.floor(bitmap.width / 2), Math.floor(bitmap.height / 2))
  const corner = colorAt(bitmap, 1, 1)
  const look = corner === middle ? middle : `${middle} in ${corner}`
  return `${file.type} ${bitmap.width} × ${bitmap.height} ${look}`
}

/** Files come as their descriptions. */
async function plain(value: unknown): Promise<unknown> {
  if (value instanceof Blob) return describeFile(value)
  if (Array.isArray(value)) return Promise.all(value.map(plain))
  if (typeof value !== 'object' || value === null) return value
  const fields = Object.entries(value).map(async ([key, field]) => [key, await plain(field)])
  return Object.fromEntries(await Promise.all(fields))
}

/** Imports the file; what has no conversion can't be converted. */
export async function runImport(
  { name, content }: GivenFile,
  conversions: Partial<Record<'pdf' | 'pptx', string>> = {},
): Promise<ImportRun> {
  const progress: string[] = []
  try {
    const document = await importEditable(new File([await load(content)], name), {
      openPdf,
      async convert(_bytes, extension, output = 'pdf') {
        // What was converted once has lost something.
        const converted = name.toLowerCase().endsWith(extension) ? conversions[output] : undefined
        if (converted === undefined) throw new Error('No converter')
        return load(converted)
      },
      progress: text => progress.push(text),
    })
    validateSlideDocument({ title: name, ...document })
    return { document: (await plain(document)) as ImportedDocument, progress }
  } catch (error) {
    return { error: (error as Error).message, progress }
  }
}
