import { mkdir } from 'node:fs/promises'

import { STATIC_BUCKET } from './catalogue/static-library.ts'
import { NOMINAL_PORT } from './server/addresses.ts'
import { loadCertificate } from './server/certificate.ts'
import { listenPlainly, listenSecurely, type Log } from './server/web-server.ts'
import { openService } from './service.ts'

export { NOMINAL_PORT }

export type LocalServiceOptions = {
  /** Everything the service keeps lies in this folder, which is made when it is missing. */
  dataFolder: string
  /** That of the application on this computer, whose own files renders are made from. */
  userDataFolder?: string
  /** The port of HTTPS; 0 takes a free one. */
  port: number
  /** The port of plain HTTP for programs that know no certificate; 0 takes a free one. */
  plainPort?: number
  /** Factor on the waits of everything that takes time: 1 is lifelike, 0 waits for nothing. */
  speed: number
  hasControl: boolean
  log?: Log
}

export type LocalService = {
  port: number
  /** On the nominal port, which the application's shell leads to the real one. */
  addresses: { api: string; storage: string; staticAssets: string; website: string }
  plainPort?: number
  /** The root of the same service on the plain port. */
  plainAddress?: string
  /** For `--ignore-certificate-errors-spki-list`. */
  certificateKeyDigest: string
  stop: () => Promise<void>
}

export async function startLocalService(options: LocalServiceOptions): Promise<LocalService> {
  const { dataFolder, port, plainPort, log = console.error } = options
  await mkdir(dataFolder, { recursive: true, mode: 0o700 })
  const certificate = await loadCertificate(dataFolder)
  const service = await openService({ ...options, log, now: Date.now })
  const secure = await listenSecurely(port, certificate, service.handle, log)
  const plain =
    plainPort === undefined ? undefined : await listenPlainly(plainPort, service.handle, log)

  return {
    port: secure.port,
    addresses: {
      api: `https://service.localhost:${NOMINAL_PORT}/api`,
      storage: `https://storage.localhost:${NOMINAL_PORT}`,
      staticAssets: `https://storage.localhost:${NOMINAL_PORT}/${STATIC_BUCKET}`,
      website: `https://service.localhost:${NOMINAL_PORT}`,
    },
    plainPort: plain?.port,
    plainAddress: plain && `http://127.0.0.1:${plain.port}`,
    certificateKeyDigest: certificate.keyDigest,
    stop: async () => {
      await Promise.all([secure.close(), plain?.close()])
      await service.stop()
    },
  }
}
