import { useReducedMotion } from 'motion/react'
import { useEffect, useState } from 'react'

export const REVEAL_STEP_MS = 32

/** The words of a text and the white space between them. */
export const piecesOf = (text: string): string[] => text.match(/\s+|\S+/g) ?? []

/** Shows word after word, at its final size from the start. */
export function RevealedText({ text, isStreaming }: { text: string; isStreaming: boolean }) {
  const isStill = useReducedMotion()
  const pieces = piecesOf(text)
  const [count, setCount] = useState(isStreaming && !isStill ? 0 : Infinity)
  useEffect(() => {
    if (count >= pieces.length) return
    const timer = setTimeout(() => setCount(count + 2), REVEAL_STEP_MS)
    return () => clearTimeout(timer)
  }, [count, pieces.length])
  return (
    <p className="text-body-1 leading-7 wrap-anywhere whitespace-pre-wrap">
      {pieces.slice(0, count).join('')}
      <span aria-hidden className="opacity-0">
        {pieces.slice(count).join('')}
      </span>
    </p>
  )
}
