import { useReducedMotion } from 'motion/react'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'

import { piecesOf, REVEAL_STEP_MS } from '../../features/chat-kit/index.ts'

const REVEAL_MIN_STEP = 2
const REVEAL_STREAMING_DIVISOR = 10
const REVEAL_SETTLED_DIVISOR = 6

/** Lets the stored answer go on where the streamed one stood when it was replaced. */
let revealResumePoint: { shown: string; shownCount: number } | null = null

function resumedCountOf(text: string): number | null {
  return revealResumePoint?.shownCount && text.startsWith(revealResumePoint.shown)
    ? revealResumePoint.shownCount
    : null
}

/** As much of the text as is shown by now. */
export function useRevealedText(text: string, isStreaming: boolean): string {
  const isStill = useReducedMotion()
  const [shownCount, setShownCount] = useState(() =>
    isStreaming ? 0 : (resumedCountOf(text) ?? Infinity),
  )
  const isWhole = isStill || shownCount === Infinity
  const pieces = useMemo(() => (isWhole ? [] : piecesOf(text)), [text, isWhole])
  const isRevealing = shownCount < pieces.length
  const shown = isRevealing ? pieces.slice(0, shownCount).join('') : text

  useEffect(() => {
    if (isStreaming) revealResumePoint = isRevealing ? { shown, shownCount } : null
    else if (resumedCountOf(text)) revealResumePoint = null
  }, [text, shown, shownCount, isStreaming, isRevealing])

  const step = useEffectEvent(() => {
    const share =
      (pieces.length - shownCount) /
      (isStreaming ? REVEAL_STREAMING_DIVISOR : REVEAL_SETTLED_DIVISOR)
    setShownCount(Math.min(pieces.length, shownCount + Math.max(REVEAL_MIN_STEP, Math.ceil(share))))
  })
  // One interval for the whole reveal: a timer restarted by each new piece would never fire in a fast stream.
  useEffect(() => {
    if (!isRevealing) return
    const timer = setInterval(() => step(), REVEAL_STEP_MS)
    return () => clearInterval(timer)
  }, [isRevealing])

  return shown
}
