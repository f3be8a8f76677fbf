import { createHash, X509Certificate } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

export type Certificate = {
  key: string
  cert: string
  /** The form that Chromium's `--ignore-certificate-errors-spki-list` takes. */
  keyDigest: string
}

const YEAR_MS = 365 * 24 * 3_600_000
const HOST_NAMES = ['service.localhost', 'storage.localhost', 'localhost']

export async function loadCertificate(folder: string): Promise<Certificate> {
  const path = join(folder, 'certificate.pem')
  const kept = await readFile(path, 'utf8').catch(() => '')
  if (isUsable(kept)) return certificateOf(kept)
  // Only the first start makes one, and the library takes longer to load than the whole service.
  const { generate } = await import('selfsigned')
  const made = await generate([{ name: 'commonName', value: HOST_NAMES[0] }], {
    keyType: 'ec',
    algorithm: 'sha256',
    notAfterDate: new Date(Date.now() + 2 * YEAR_MS),
    extensions: [
      { name: 'subjectAltName', altNames: HOST_NAMES.map((value) => ({ type: 2, value })) },
    ],
  })
  const pem = `${made.private.trim()}\n${made.cert.trim()}\n`
  await writeFile(path, pem, { mode: 0o600 })
  return certificateOf(pem)
}

function isUsable(pem: string): boolean {
  try {
    return new X509Certificate(pem).validToDate.getTime() > Date.now() + YEAR_MS / 12
  } catch {
    return false
  }
}

function certificateOf(pem: string): Certificate {
  const publicKey = new X509Certificate(pem).publicKey.export({ type: 'spki', format: 'der' })
  return { key: pem, cert: pem, keyDigest: createHash('sha256').update(publicKey).digest('base64') }
}
