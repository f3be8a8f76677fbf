/*
 * Effects for the whole window, attached to `document` once per mount and detached on unmount,
 * apart from the service worker registration, which stays. Scroll events mark their element for a
 * short time, and wheel events look upwards from the pointer for a strip to move.
 */
import { useEffect } from 'react'

const SCROLLING_MARK_MS = 700

/** Marks what is being scrolled, so that scrollbars show only then. */
export function useScrollingMarker(): void {
  useEffect(() => {
    // One timer per element, so that two areas scrolling at once lose their marks independently.
    const timers = new Map<Element, ReturnType<typeof setTimeout>>()
    const mark = ({ target }: Event) => {
      const element = target === document ? document.documentElement : target
      if (!(element instanceof Element)) return
      element.setAttribute('data-scrolling', 'true')
      // Restarts the wait: with scrolls at 0 and 500 ms the mark goes at 1200 ms, not at 700.
      clearTimeout(timers.get(element))
      const unmark = () => {
        element.removeAttribute('data-scrolling')
        timers.delete(element)
      }
      timers.set(element, setTimeout(unmark, SCROLLING_MARK_MS))
    }
    // Scroll events of elements do not bubble, so they reach `document` only in the capture phase.
    document.addEventListener('scroll', mark, { capture: true, passive: true })
    return () => {
      document.removeEventListener('scroll', mark, { capture: true })
      for (const timer of timers.values()) clearTimeout(timer)
    }
  }, [])
}

/** A plain mouse wheel moves a strip that scrolls sideways only. */
export function useHorizontalWheelScroll(): void {
  useEffect(() => {
    const scroll = (event: WheelEvent) => {
      const isPlainVertical =
        !event.ctrlKey && !event.shiftKey && event.deltaX === 0 && event.deltaY !== 0
      const scroller = isPlainVertical ? sidewaysScrollerAt(event.target) : undefined
      if (!scroller) return
      event.preventDefault()
      scroller.scrollLeft += event.deltaY
    }
    // Browsers may treat wheel listeners on `document` as passive by default, and `preventDefault`
    // would then have no effect.
    document.addEventListener('wheel', scroll, { passive: false })
    return () => document.removeEventListener('wheel', scroll)
  }, [])
}

export function useServiceWorkerRegistration(): void {
  useEffect(() => {
    // Where service workers are not available, the optional call skips the whole chain, `catch`
    // included.
    navigator.serviceWorker
      ?.register('/sw.js')
      .catch((error: unknown) => console.warn('Service worker registration failed', error))
  }, [])
}

/**
 * Walks up from the target and stops at the first element that can scroll. The vertical check
 * comes first, so an element that scrolls both ways keeps its normal wheel behaviour.
 */
function sidewaysScrollerAt(target: EventTarget | null): Element | undefined {
  let element = target instanceof Element ? target : null
  while (element && element !== document.body) {
    const { overflowX, overflowY } = getComputedStyle(element)
    if (element.scrollHeight > element.clientHeight && isScrollable(overflowY)) return undefined
    if (element.scrollWidth > element.clientWidth && isScrollable(overflowX)) return element
    element = element.parentElement
  }
  return undefined
}

function isScrollable(overflow: string): boolean {
  return overflow === 'auto' || overflow === 'scroll'
}
