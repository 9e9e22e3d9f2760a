// For a test's page that opens many PDF files one after another: they share the renderer's workers, which each file would
// start anew.
import { loadPdfRenderer } from '../common/ui-actions/pdf.ts'

let workers: Worker[] = []

/** Called again after a file that may have harmed them. */
export async function startPdfWorkers(): Promise<void> {
  for (const worker of workers) worker.terminate()
  const { GlobalWorkerOptions } = await loadPdfRenderer()
  const { workerSrc, rendererSrc } = GlobalWorkerOptions
  const [reader, renderer] = [workerSrc, rendererSrc].map(source => new Worker(source, { type: 'module' }))
  workers = [reader!, renderer!]
  Object.assign(GlobalWorkerOptions, { workerPort: reader, rendererPorts: [renderer] })
}
