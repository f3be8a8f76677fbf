const FOCUSABLE = ['a[href]', 'button', 'input', 'select', 'textarea', '[tabindex="0"]']
  .map((control) => `${control}:not(:disabled)`)
  .join()

/** Each element above the focused one, and as which of its children it led there. */
type Place = { element: Element; way: { parent: Element; index: number }[] }

/**
 * A `ref` for a region whose parts come and go. When the one that has the focus is removed, the
 * keyboard goes on at what stands nearest, and not at the beginning of the page.
 */
export function keepFocusWithin(region: HTMLElement | null): (() => void) | undefined {
  if (!region) return undefined
  let place: Place | undefined
  const remember = ({ target }: FocusEvent) => {
    place = placeOf(target as Element, region)
  }
  const isFocusLost = () => document.activeElement?.contains(region) ?? true
  const observer = new MutationObserver(() => {
    if (!place || place.element.isConnected || !isFocusLost()) return
    const next = nearestTo(place)
    const goOn = () => {
      if (isFocusLost()) next?.focus({ preventScroll: true })
    }
    goOn()
    // A dialog around the region takes a lost focus to itself one frame later.
    requestAnimationFrame(() => requestAnimationFrame(goOn))
  })
  region.addEventListener('focusin', remember)
  observer.observe(region, { childList: true, subtree: true })
  // The removed one may have opened a dialog, which then has nothing to give the focus back to.
  observer.observe(document.body, { childList: true })
  return () => {
    region.removeEventListener('focusin', remember)
    observer.disconnect()
  }
}

/** For the heading of a step that takes the place of another one, which had the focus. */
export function takeLostFocus(heading: HTMLElement | null): void {
  const holder = document.activeElement
  if (!holder || holder.contains(heading) || !holder.checkVisibility())
    heading?.focus({ preventScroll: true })
}

function placeOf(element: Element, region: Element): Place {
  const way: Place['way'] = []
  for (let child = element; child !== region; child = child.parentElement!) {
    const parent = child.parentElement!
    way.push({ parent, index: [...parent.children].indexOf(child) })
  }
  return { element, way }
}

function nearestTo({ way }: Place): HTMLElement | undefined {
  for (const { parent, index } of way) {
    const children = parent.isConnected ? [...parent.children] : []
    const byNearness = [...children.slice(index), ...children.slice(0, index).toReversed()]
    const found = byNearness.map(focusableIn).find(Boolean)
    if (found) return found
  }
  return undefined
}

function focusableIn(element: Element): HTMLElement | undefined {
  const found = [element, ...element.querySelectorAll(FOCUSABLE)].filter(
    (other): other is HTMLElement => other.matches(FOCUSABLE) && other.checkVisibility(),
  )
  return found.find(({ ariaPressed }) => ariaPressed === 'true') ?? found[0]
}
