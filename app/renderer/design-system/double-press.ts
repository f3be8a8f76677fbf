/** As long as the slowest double click takes from press to press. */
const DOUBLE_CLICK_MS = 500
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

type Press = { x: number; y: number; time: number; target: Element | null }

/**
 * The second press of a double click is meant for what the first one met. Where something else has
 * taken that place in the meantime, such as a dialog, its veil or the next row of a list, it stays
 * unpressed, and a menu that the first one opened stays open. A press elsewhere counts at once, as
 * does one after the mouse was away, the wheel was turned or a key was pressed.
 *
 * Presses are told apart by when the hand made them: a busy page hears of the second one late.
 */
export function ignorePressesOnArrivals(timeOf = (press: Event): number => press.timeStamp): void {
  let lastCounted: Press | undefined
  let isIgnoring = false

  const isAtLastPlace = ({ clientX, clientY }: MouseEvent): boolean =>
    lastCounted !== undefined &&
    Math.hypot(clientX - lastCounted.x, clientY - lastCounted.y) <= SAME_PLACE_PX

  function pressOf(event: MouseEvent): Press {
    const { clientX: x, clientY: y } = event
    return { x, y, time: timeOf(event), target: targetAt(x, y) }
  }

  function isMeantForAnother(event: PointerEvent): boolean {
    if (event.pointerType !== 'mouse' || event.button !== 0) return false
    if (!lastCounted || !isAtLastPlace(event)) return false
    if (timeOf(event) - lastCounted.time >= DOUBLE_CLICK_MS) return false
    const { x, y, target } = lastCounted
    return targetAt(x, y) !== target || target?.matches(OPENS_POPUP) === true
  }

  function hear(event: MouseEvent): void {
    if (event.type === 'pointerdown') {
      isIgnoring = isMeantForAnother(event as PointerEvent)
      if (!isIgnoring) lastCounted = event.button === 0 ? pressOf(event) : undefined
    }
    // Clicks by the keyboard or by the page itself have no mouse.
    const isByMouse = !(event instanceof PointerEvent) || event.pointerType === 'mouse'
    if (!isIgnoring || !isByMouse) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const forget = () => {
    lastCounted = undefined
  }
  for (const type of PRESS_EVENTS) window.addEventListener(type, hear, true)
  // The browser also reports what moves under a resting mouse.
  const forgetWhenAway = (event: PointerEvent) => !isAtLastPlace(event) && forget()
  window.addEventListener('pointerover', forgetWhenAway, true)
  window.addEventListener('keydown', forget, true)
  window.addEventListener('wheel', forget, { capture: true, passive: true })
}

function targetAt(x: number, y: number): Element | null {
  return document.elementFromPoint(x, y)?.closest(ACTS_ON_CLICK) ?? null
}
