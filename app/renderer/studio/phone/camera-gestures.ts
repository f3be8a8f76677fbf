const DOUBLE_TAP = { withinMs: 300, withinPx: 40 }

type Touch = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY' | 'timeStamp'>

const distanceOf = (a: Touch, b: Touch) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)

/** Reads a pinch and a double tap from the pointers on the camera's picture. */
export function createCameraGestures() {
  const pointers = new Map<number, Touch>()
  let pinch: { distance: number; zoom: number } | undefined
  let lastTap: Touch | undefined

  function spread(): number {
    const [a, b] = pointers.values()
    return a && b ? distanceOf(a, b) : 0
  }

  return {
    /** Answers whether this press completes a double tap. */
    press(touch: Touch, zoom: number): boolean {
      pointers.set(touch.pointerId, touch)
      pinch = { distance: spread(), zoom }
      const isAlone = pointers.size === 1
      const isDouble =
        isAlone &&
        lastTap !== undefined &&
        touch.timeStamp - lastTap.timeStamp <= DOUBLE_TAP.withinMs &&
        distanceOf(touch, lastTap) <= DOUBLE_TAP.withinPx
      lastTap = isAlone && !isDouble ? touch : undefined
      return isDouble
    },
    /** Answers the zoom that a pinch asks for. */
    move(touch: Touch): number | undefined {
      if (!pointers.has(touch.pointerId)) return undefined
      pointers.set(touch.pointerId, touch)
      return pinch?.distance ? (pinch.zoom * spread()) / pinch.distance : undefined
    },
    lift({ pointerId }: Touch, zoom: number): void {
      pointers.delete(pointerId)
      pinch = { distance: spread(), zoom }
    },
  }
}
