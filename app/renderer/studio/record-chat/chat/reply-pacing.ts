import { useEffect, useRef, useState } from 'react'

import { REVEAL_STEP_MS } from '../../../features/chat-kit/index.ts'

const typingDelayOf = (text: string) => Math.min(1300, 550 + 6 * text.length)

export const revealTimeOf = (text: string) => REVEAL_STEP_MS * text.split(/\s+/).length

/** Answers never overlap: each waits until the one before it is revealed, and then "types". */
export function useReplyPacing() {
  const [pendingCount, setPendingCount] = useState(0)
  const [timers] = useState(() => new Set<ReturnType<typeof setTimeout>>())
  const lastEnd = useRef(0)
  useEffect(() => () => timers.forEach(clearTimeout), [timers])

  function answerLater(text: string, show: () => void): void {
    const now = performance.now()
    const showsAt = Math.max(now, lastEnd.current) + typingDelayOf(text)
    lastEnd.current = showsAt + revealTimeOf(text)
    const timer = setTimeout(() => {
      timers.delete(timer)
      setPendingCount(timers.size)
      show()
    }, showsAt - now)
    setPendingCount(timers.add(timer).size)
  }

  return { isThinking: pendingCount > 0, answerLater }
}
