import { storedText } from '../stored-values/index.ts'

const STALE_BUILD_RELOAD_WINDOW_MS = 10_000

let isReloading = false

export function isReloadingForStaleBuild(): boolean {
  return isReloading
}

/**
 * A part of the page that cannot be loaded was usually replaced by a newer build, which a reload
 * brings. A second failure right after it has another cause, and reloading again would never end.
 */
export function installStaleBuildReloadGuard({
  target = window as EventTarget,
  storage = () => window.sessionStorage,
  now = Date.now,
  reload = () => window.location.reload(),
} = {}): void {
  const reloadedAt = storedText('stale-build-reloaded-at', storage)
  target.addEventListener('vite:preloadError', () => {
    if (now() - (Number(reloadedAt.read()) || 0) < STALE_BUILD_RELOAD_WINDOW_MS) return
    isReloading = true
    reloadedAt.write(String(now()))
    reload()
  })
}
