/*
 * Works out where the prompter stands and returns handlers for dragging it by its grip. A dragged
 * place wins over the suggested one, and that over a centred default; whichever applies is fitted
 * into the window on each render.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react'

export const PROMPTER_WIDTH = 452
export const PROMPTER_HEIGHT = 292

export type PrompterPosition = { x: number; y: number }

/**
 * In a window 1000 wide, x stops at 548. In one 400 wide the limit would be -52, so the outer
 * maximum gives 0 and the left edge stays in view.
 */
function insideWindow({ x, y }: PrompterPosition): PrompterPosition {
  return {
    x: Math.max(0, Math.min(Math.round(x), window.innerWidth - PROMPTER_WIDTH)),
    y: Math.max(0, Math.min(Math.round(y), window.innerHeight - PROMPTER_HEIGHT)),
  }
}

/** Follows the suggested place until the person has dragged the window. */
export function usePrompterPosition(suggested: PrompterPosition | undefined) {
  const [dragged, setDragged] = useState<PrompterPosition>()
  // The value is never read; setting it only makes a resize render again.
  const [, setWindowSize] = useState('')
  const grab = useRef<PrompterPosition>(undefined)
  useEffect(() => {
    const follow = () => setWindowSize(`${window.innerWidth}x${window.innerHeight}`)
    window.addEventListener('resize', follow)
    return () => window.removeEventListener('resize', follow)
  }, [])

  const centred = { x: (window.innerWidth - PROMPTER_WIDTH) / 2, y: window.innerHeight * 0.15 }
  const position = insideWindow(dragged ?? suggested ?? centred)
  const letGo = () => void (grab.current = undefined)
  const grip = {
    onPointerDown({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
      // Where the pointer took hold, measured from the corner, so the window does not jump to it.
      grab.current = { x: clientX - position.x, y: clientY - position.y }
      currentTarget.setPointerCapture(pointerId)
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (!grab.current) return
      setDragged(insideWindow({ x: clientX - grab.current.x, y: clientY - grab.current.y }))
    },
    onPointerUp: letGo,
    onPointerCancel: letGo,
  }
  return { position, grip }
}
