/** How much each further toast looks out above the one in front, in pixels. */
const PEEK = 14
const MOST_PEEKS = 2

/**
 * A `ref` for the host of the toasts. Tells the page, as `--toast-room`, how high those at the
 * bottom stand, so that what has to stay in reach can keep clear of them.
 */
export function reportRoom(host: HTMLElement | null): (() => void) | undefined {
  if (!host) return undefined
  const { style } = document.documentElement
  const report = () => {
    const toasts = host.querySelectorAll<HTMLElement>(
      'ol[data-y-position=bottom] > li:not([data-removed=true])',
    )
    // The list's own `--front-toast-height` may be that of a toast at the top.
    const front = Number.parseFloat(toasts[0]?.style.getPropertyValue('--initial-height') ?? '')
    const peeks = Math.min(toasts.length - 1, MOST_PEEKS)
    if (!front) style.removeProperty('--toast-room')
    else style.setProperty('--toast-room', `${front + PEEK * peeks}px`)
  }
  const changes = new MutationObserver(report)
  changes.observe(host, { subtree: true, childList: true, attributes: true })
  return () => {
    changes.disconnect()
    style.removeProperty('--toast-room')
  }
}
