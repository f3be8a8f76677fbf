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
    const list = host.querySelector<HTMLElement>('ol[data-y-position=bottom]')
    const count = list?.querySelectorAll('li:not([data-removed=true])').length ?? 0
    const front = Number.parseFloat(list?.style.getPropertyValue('--front-toast-height') ?? '')
    if (count === 0 || !front) style.removeProperty('--toast-room')
    else style.setProperty('--toast-room', `${front + PEEK * Math.min(count - 1, MOST_PEEKS)}px`)
  }
  const changes = new MutationObserver(report)
  changes.observe(host, { subtree: true, childList: true, attributes: true })
  return () => {
    changes.disconnect()
    style.removeProperty('--toast-room')
  }
}
