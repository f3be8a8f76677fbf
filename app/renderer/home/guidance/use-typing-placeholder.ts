import { useReducedMotion } from 'motion/react'
import { useEffect, useState } from 'react'

type TypingState = { index: number; length: number; isDeleting: boolean }

function stepOf(
  state: TypingState,
  fullLength: number,
  count: number,
): { delayMs: number; next: TypingState } {
  const { index, length, isDeleting } = state
  if (isDeleting && length === 0)
    return { delayMs: 400, next: { index: (index + 1) % count, length: 0, isDeleting: false } }
  if (isDeleting) return { delayMs: 22, next: { ...state, length: length - 1 } }
  return length < fullLength
    ? { delayMs: 45, next: { ...state, length: length + 1 } }
    : { delayMs: 1800, next: { ...state, isDeleting: true } }
}

/** Types and erases one sentence after the other. */
export function useTypingPlaceholder(sentences: readonly string[], isPaused: boolean): string {
  const isStill = useReducedMotion()
  const [state, setState] = useState<TypingState>({ index: 0, length: 0, isDeleting: false })
  const sentence = sentences[state.index] ?? ''
  const count = sentences.length
  useEffect(() => {
    if (isStill || isPaused || count === 0) return
    const { delayMs, next } = stepOf(state, sentence.length, count)
    const timer = setTimeout(() => setState(next), delayMs)
    return () => clearTimeout(timer)
  }, [state, sentence, count, isStill, isPaused])
  return isStill ? (sentences[0] ?? '') : sentence.slice(0, state.length)
}
