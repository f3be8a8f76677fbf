/*
 * Picks the release asset for a platform; only Linux looks at the architecture, so `linux` with
 * `ia32` throws while `darwin` accepts any value.
 */
import { UnsupportedPlatformError } from './yt-dlp-errors.ts'

const LINUX_ASSET_NAMES: ReadonlyMap<string, string> = new Map([
  ['x64', 'yt-dlp_linux'],
  ['arm64', 'yt-dlp_linux_aarch64'],
])

export const ytDlpAssetName = (platform: string, arch: string): string => {
  if (platform === 'win32') return 'yt-dlp.exe'
  if (platform === 'darwin') return 'yt-dlp_macos'
  const name = platform === 'linux' ? LINUX_ASSET_NAMES.get(arch) : undefined
  if (!name) throw new UnsupportedPlatformError(platform, arch)
  return name
}
