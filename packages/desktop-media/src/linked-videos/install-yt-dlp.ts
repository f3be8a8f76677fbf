/*
 * Fetches one yt-dlp release asset for this machine, checks it and puts it in place as the
 * runnable program. The release's digest list and the program are both held in memory, and nothing
 * touches the disk until `verify` has passed. The program then goes to a side path and is renamed,
 * and the version file that `readInstalledYtDlp` needs is written last.
 */
import { createHash } from 'node:crypto'
import { chmod, mkdir, rename, writeFile } from 'node:fs/promises'

import { ytDlpAssetName } from './yt-dlp-asset-name.ts'
import { YtDlpReleaseUnavailableError } from './yt-dlp-errors.ts'
import { versionPathOf, ytDlpPathOf } from './yt-dlp-installation.ts'
import type { InstalledYtDlp, YtDlpInstallOptions } from './yt-dlp-installation.ts'
import { USER_AGENT } from './yt-dlp-release.ts'
import type { YtDlpRelease } from './yt-dlp-release.ts'

const EXECUTABLE_MODE = 0o755

/** One line per asset: the SHA-256 digest in hexadecimal, two blanks and the asset's name. */
const DIGESTS_ASSET_NAME = 'SHA2-256SUMS'

const downloadAsset = async (url: string, options: YtDlpInstallOptions): Promise<Buffer> => {
  const response = await options.fetch(url, { headers: { 'user-agent': USER_AGENT } })
  if (!response.ok) {
    throw new YtDlpReleaseUnavailableError(`Downloading yt-dlp answered ${response.status}`)
  }
  return Buffer.from(await response.arrayBuffer())
}

/**
 * Blanks and an optional `*` separate digest from name, so `AB12 *yt-dlp.exe` gives `ab12`. Names
 * must match whole, or `yt-dlp` would also hit `yt-dlp_linux`. Lower case matches what
 * `digest('hex')` returns.
 */
const publishedDigestOf = (digests: string, assetName: string): string | undefined =>
  digests
    .split('\n')
    .map((line) => line.trim().split(/\s+\*?/))
    .find(([, name]) => name === assetName)?.[0]
    ?.toLowerCase()

const verify = (program: Buffer, digests: string, assetName: string, tag: string): void => {
  const published = publishedDigestOf(digests, assetName)
  if (!published) {
    const message = `yt-dlp ${tag} publishes no digest of ${assetName}`
    throw new YtDlpReleaseUnavailableError(message)
  }
  if (createHash('sha256').update(program).digest('hex') !== published) {
    const message = `The downloaded ${assetName} is not the one that yt-dlp ${tag} published`
    throw new YtDlpReleaseUnavailableError(message)
  }
}

/** Installs nothing that does not match the digest which the release itself publishes. */
export const installYtDlpRelease = async (
  release: YtDlpRelease,
  options: YtDlpInstallOptions,
): Promise<InstalledYtDlp> => {
  const { dir, platform, arch, now } = options
  const assetName = ytDlpAssetName(platform, arch)
  // Throws before anything is downloaded when the release lacks this asset.
  const programUrl = release.downloadUrlOf(assetName)
  const digests = await downloadAsset(release.downloadUrlOf(DIGESTS_ASSET_NAME), options)
  const program = await downloadAsset(programUrl, options)
  verify(program, digests.toString('utf8'), assetName, release.tag)

  const path = ytDlpPathOf(dir, platform)
  const downloadPath = `${path}.download`
  await mkdir(dir, { recursive: true })
  await writeFile(downloadPath, program)
  // The mode is set before the rename, so the final path never shows a half-written or
  // non-executable new program.
  await chmod(downloadPath, EXECUTABLE_MODE)
  await rename(downloadPath, path)
  const installed = { version: release.tag, installedAt: now().toISOString() }
  await writeFile(versionPathOf(dir), JSON.stringify(installed))
  return { path, ...installed }
}
