// What large byte arrays cost on their way through the bridge.
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

const size = 10 * 1024 * 1024
const rounds = 7

/** Sends back what it gets, when it has all of it: the browser reads no answer before. */
function startEcho() {
  const server = createServer(async (request, response) => {
    const chunks: Buffer[] = await request.toArray()
    response.setHeader('access-control-allow-origin', '*')
    response.end(Buffer.concat(chunks))
  })
  return new Promise<typeof server>(resolve => server.listen(0, '127.0.0.1', () => resolve(server)))
}

export async function measureBridge(): Promise<Measure[]> {
  const echo = await startEcho()
  const program = await startProgram()
  try {
    const page = await program.console()
    const address = `http://127.0.0.1:${(echo.address() as AddressInfo).port}`
    const times = await page.evaluate(
      async ({ address, size, rounds }) => {
        const bytes = new Uint8Array(size).fill(7)
        async function time(work: () => Promise<Uint8Array | ArrayBuffer>): Promise<number> {
          const start = performance.now()
          if ((await work()).byteLength !== size) throw new Error('Not all bytes came back')
          return performance.now() - start
        }
        const request = async () => (await fetch(address, { method: 'POST', body: new Blob([bytes]) })).arrayBuffer()
        // A PPTX that is wanted as such comes back as it is.
        const convert = () => window.presentationControl.convert(bytes, '.pptx', 'pptx')
        const pairs: [number, number][] = []
        for (let round = 0; round < rounds; round += 1) pairs.push([await time(request), await time(convert)])
        return pairs
      },
      { address, size, rounds },
    )
    const [bareMs, ms] = [median(times.map(([bare]) => bare)), median(times.map(([, taken]) => taken))]
    return [{ name: '10 MiB to the host and back, against one request with the same bytes', ms, bareMs, limit: 2 }]
  } finally {
    await program.close()
    echo.close()
  }
}
