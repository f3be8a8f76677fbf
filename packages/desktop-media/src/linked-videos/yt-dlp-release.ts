/*
 * Asks the code host for the latest yt-dlp release and returns its tag with a lookup from asset
 * name to download address. A refused request, an unexpected shape and an unknown asset all end in
 * `YtDlpReleaseUnavailableError`.
 */
import { z } from 'zod'

import { YtDlpReleaseUnavailableError } from './yt-dlp-errors.ts'

export const USER_AGENT = 'kavrix-desktop'

const LATEST_RELEASE_PATH = '/repos/yt-dlp/yt-dlp/releases/latest'

/** Every download of a run waits for the answer, also with yt-dlp installed. */
const LOOKUP_LIMIT_MS = 15_000

const releaseSchema = z.object({
  tag_name: z.string(),
  assets: z.array(z.object({ name: z.string(), browser_download_url: z.string() })),
})

export type YtDlpRelease = {
  tag: string
  downloadUrlOf(assetName: string): string
}

export const fetchLatestYtDlpRelease = async (options: {
  fetch: typeof fetch
  codeHostUrl: string
}): Promise<YtDlpRelease> => {
  // The path starts with a slash, so it replaces any path that `codeHostUrl` has.
  const response = await options.fetch(new URL(LATEST_RELEASE_PATH, options.codeHostUrl), {
    headers: { accept: 'application/vnd.github+json', 'user-agent': USER_AGENT },
    signal: AbortSignal.timeout(LOOKUP_LIMIT_MS),
  })
  if (!response.ok) {
    const message = `GitHub answered ${response.status} for the yt-dlp release`
    throw new YtDlpReleaseUnavailableError(message)
  }
  // `safeParse` does not throw, which lets the schema's complaint travel along as the `cause`.
  const parsed = releaseSchema.safeParse(await response.json())
  if (!parsed.success) {
    const message = 'GitHub sent a yt-dlp release in an unknown shape'
    throw new YtDlpReleaseUnavailableError(message, { cause: parsed.error })
  }
  const { tag_name: tag, assets } = parsed.data
  return {
    tag,
    // Throws instead of returning undefined, so callers can use the address unchecked.
    downloadUrlOf(assetName) {
      const asset = assets.find(({ name }) => name === assetName)
      if (asset) return asset.browser_download_url
      throw new YtDlpReleaseUnavailableError(`yt-dlp ${tag} has no asset ${assetName}`)
    },
  }
}
