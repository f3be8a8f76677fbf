const STALE_BUILD_RELOAD_WINDOW_MS = 10_000
const RELOADED_AT_KEY = 'stale-build-reloaded-at'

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
  target.addEventListener('vite:preloadError', () => {
    if (now() - lastReloadAt(storage) < STALE_BUILD_RELOAD_WINDOW_MS) return
    isReloading = true
    try {
      storage().setItem(RELOADED_AT_KEY, String(now()))
    } catch {
      // Without storage the reload itself still helps.
    }
    reload()
  })
}

function lastReloadAt(storage: () => Storage): number {
  try {
    return Number(storage().getItem(RELOADED_AT_KEY)) || 0
  } catch {
    return 0
  }
}
