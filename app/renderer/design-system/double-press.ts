/** As long as the slower half of a double click may take. */
const SETTLED_AFTER_MS = 500
/** How far a hand slips between two presses that it means for one place. */
const SAME_PLACE_PX = 8

/** What acts on a click, the veils that close what lies above them included. */
const ACTS_ON_CLICK = [
  'a, button, input, label, select, summary',
  '[role=button], [role=checkbox], [role=option], [role=radio], [role=switch], [role=tab]',
  '[role^=menuitem], [role=presentation]',
].join()

const OPENS_POPUP = 'button[aria-haspopup]'

const PRESS_EVENTS = [
  'pointerdown',
  'mousedown',
  'pointerup',
  'mouseup',
  'click',
  'dblclick',
] as const

type Press = {
  x: number
  y: number
  target: Element | null
  /** What lies at its place by now, and since when. */
  current: Element | null
  since: number
}

/**
 * The second press of a double click is meant for what the first one met. Where something else has
 * taken that place in the meantime, such as a dialog, its veil or the next row of a list, it stays
 * unpressed until a person can have seen it, and a menu that the first one opened stays open. A
 * press elsewhere counts at once, as does one after the mouse was away, the wheel was turned or a
 * key was pressed.
 */
export function ignorePressesOnArrivals(): void {
  let last: Press | undefined
  let isIgnoring = false

  const isAtLastPlace = ({ clientX, clientY }: MouseEvent): boolean =>
    last !== undefined && Math.hypot(clientX - last.x, clientY - last.y) <= SAME_PLACE_PX

  function lookAgain(press: Press): void {
    const current = targetAt(press.x, press.y)
    if (current === press.current) return
    press.current = current
    press.since = performance.now()
  }

  /** The browser also reports what moves under a resting mouse. */
  function follow(event: PointerEvent): void {
    if (last && isAtLastPlace(event)) lookAgain(last)
    else last = undefined
  }

  function isMeantForAnother(event: PointerEvent): boolean {
    if (event.pointerType !== 'mouse' || event.button !== 0) return false
    if (!last || !isAtLastPlace(event)) return false
    lookAgain(last)
    const { current, target, since } = last
    const isMet = current === target && !target?.matches(OPENS_POPUP)
    return !isMet && performance.now() - since < SETTLED_AFTER_MS
  }

  function hear(event: MouseEvent): void {
    if (event.type === 'pointerdown') {
      isIgnoring = isMeantForAnother(event as PointerEvent)
      if (!isIgnoring) last = event.button === 0 ? pressOf(event) : undefined
    }
    // Clicks by the keyboard or by the page itself have no mouse.
    const isByMouse = !(event instanceof PointerEvent) || event.pointerType === 'mouse'
    if (!isIgnoring || !isByMouse) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const forget = () => {
    last = undefined
  }
  for (const type of PRESS_EVENTS) window.addEventListener(type, hear, true)
  window.addEventListener('pointerover', follow, true)
  window.addEventListener('keydown', forget, true)
  window.addEventListener('wheel', forget, { capture: true, passive: true })
}

function pressOf({ clientX: x, clientY: y }: MouseEvent): Press {
  const target = targetAt(x, y)
  return { x, y, target, current: target, since: performance.now() }
}

function targetAt(x: number, y: number): Element | null {
  return document.elementFromPoint(x, y)?.closest(ACTS_ON_CLICK) ?? null
}
