import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

export type YtDlpReleaseHost = {
  readonly url: string
  /** The paths asked for so far. */
  readonly requests: readonly string[]
  /** May be changed at any time. */
  release: { tag: string; program: string; digest?: string; status?: number }
  close(): void
}

const ASSET_NAME = 'yt-dlp_linux'
const DIGESTS_NAME = 'SHA2-256SUMS'

/** A code host on this computer with one yt-dlp release for Linux on x64. */
export const startYtDlpReleaseHost = async (
  release: YtDlpReleaseHost['release'],
): Promise<YtDlpReleaseHost> => {
  const requests: string[] = []
  const server = createServer((request, response) => {
    const { tag, program, digest, status = 200 } = host.release
    const path = request.url ?? ''
    requests.push(path)
    const assetOf = (name: string) => ({
      name,
      browser_download_url: `${host.url}/assets/${name}`,
    })
    const published = digest ?? createHash('sha256').update(program).digest('hex')
    const bodies: Record<string, string> = {
      '/repos/yt-dlp/yt-dlp/releases/latest': JSON.stringify({
        tag_name: tag,
        assets: [assetOf(ASSET_NAME), assetOf(DIGESTS_NAME)],
      }),
      [`/assets/${ASSET_NAME}`]: program,
      [`/assets/${DIGESTS_NAME}`]: `${'0'.repeat(64)}  yt-dlp\n${published}  ${ASSET_NAME}\n`,
    }
    const body = bodies[path]
    response.writeHead(body === undefined ? 404 : status).end(body)
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const host: YtDlpReleaseHost = {
    url: `http://127.0.0.1:${port}`,
    requests,
    release,
    close() {
      server.close()
      server.closeAllConnections()
    },
  }
  return host
}
