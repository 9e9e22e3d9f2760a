// Imported by a test's page that opens many PDF files one after another: they share the renderer's workers, which each
// file would start anew.
import { loadPdfRenderer } from '../common/ui-actions/pdf.ts'

const { GlobalWorkerOptions } = await loadPdfRenderer()
const start = (source: string) => new Worker(source, { type: 'module' })
GlobalWorkerOptions.workerPort = start(GlobalWorkerOptions.workerSrc)
GlobalWorkerOptions.rendererPorts = [start(GlobalWorkerOptions.rendererSrc)]
