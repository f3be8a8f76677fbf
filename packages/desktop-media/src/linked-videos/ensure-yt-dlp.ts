/*
 * Finds the yt-dlp installed in a folder, or installs the latest release there. Ensuring asks for
 * the latest release only when nothing is installed, while updating asks each time and installs
 * when the versions differ.
 */
import { installYtDlpRelease } from './install-yt-dlp.ts'
import { readInstalledYtDlp } from './yt-dlp-installation.ts'
import type { InstalledYtDlp, YtDlpInstallOptions } from './yt-dlp-installation.ts'
import { fetchLatestYtDlpRelease } from './yt-dlp-release.ts'

/** What is installed, else a fresh install of the latest release. */
export const ensureYtDlp = async (options: YtDlpInstallOptions): Promise<InstalledYtDlp> =>
  (await readInstalledYtDlp(options.dir, options.platform)) ??
  installYtDlpRelease(await fetchLatestYtDlpRelease(options), options)

export const updateYtDlp = async (
  options: YtDlpInstallOptions,
): Promise<InstalledYtDlp & { isUpdated: boolean }> => {
  const installed = await readInstalledYtDlp(options.dir, options.platform)
  const release = await fetchLatestYtDlpRelease(options)
  // Compares for equality, not for newer or older, so any other tag leads to an install. With
  // nothing installed the version is undefined, and the release is installed as well.
  if (installed?.version === release.tag) return { ...installed, isUpdated: false }
  return { ...(await installYtDlpRelease(release, options)), isUpdated: true }
}
