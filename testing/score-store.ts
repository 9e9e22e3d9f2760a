// An object store for score pages: an HTTPS server on this machine, with a certificate made for the test.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

export interface ScoreStore {
  /** Host and port, as the settings name them. */
  domain: string
  /** For a process that shall trust it, by `NODE_EXTRA_CA_CERTS` or `tls.setDefaultCACertificates`. */
  certificate: string
  close(): Promise<void>
}

export async function startScoreStore(
  answer: (request: IncomingMessage, response: ServerResponse) => void,
): Promise<ScoreStore> {
  const folder = mkdtempSync(join(tmpdir(), 'velarion-store-'))
  const [key, certificate] = [join(folder, 'key.pem'), join(folder, 'certificate.pem')]
  const subject = ['-subj', '/CN=localhost', '-addext', 'subjectAltName=DNS:localhost', '-days', '2']
  const files = ['-keyout', key, '-out', certificate]
  execFileSync('openssl', ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', ...subject, ...files], { stdio: 'ignore' })
  const server = createServer({ key: readFileSync(key), cert: readFileSync(certificate) }, answer)
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return {
    domain: `localhost:${(server.address() as AddressInfo).port}`,
    certificate,
    async close() {
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
      rmSync(folder, { recursive: true, force: true })
    },
  }
}
