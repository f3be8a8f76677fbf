/**
 * Turns two places into a press, a move and a release, each sent to the element at that point. A
 * frame passes around every event, so handlers can render before the next one.
 */
type Place = readonly [x: number, y: number]

/** A mouse whose places count from the top left corner of an element. */
export function pointerOver(origin: Element) {
  function send(type: string, [x, y]: Place, init?: PointerEventInit): void {
    // Measured for each event, because the element may have moved during the drag.
    const { left, top } = origin.getBoundingClientRect()
    const at = { clientX: left + x, clientY: top + y }
    const target = document.elementFromPoint(at.clientX, at.clientY) ?? document.body
    target.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, ...at, ...init }))
  }
  const painted = () => new Promise(requestAnimationFrame)

  return async function drag(
    from: Place,
    to: Place = from,
    init?: PointerEventInit,
  ): Promise<void> {
    await painted()
    send('pointerdown', from, init)
    await painted()
    send('pointermove', to)
    await painted()
    send('pointerup', to)
    await painted()
  }
}
