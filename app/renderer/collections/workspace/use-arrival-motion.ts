import { useReducedMotion } from 'motion/react'
import { useLayoutEffect, useRef } from 'react'

const GLIDE = { duration: 700, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' }
const MAIN_DELAY_MS = 250

/** The chat that filled the page draws back into its column, and the stage comes in beside it. */
export function useArrivalMotion(isArriving: boolean) {
  const chatRef = useRef<HTMLElement>(null)
  const mainRef = useRef<HTMLDivElement>(null)
  const isStill = useReducedMotion()
  const isActive = isArriving && !isStill
  useLayoutEffect(() => {
    const [chat, main] = [chatRef.current, mainRef.current]
    if (!isActive || !chat || !main) return
    const widths = [chat.offsetWidth + main.offsetWidth, chat.offsetWidth]
    const animations = [
      chat.animate({ width: widths.map((width) => `${width}px`) }, GLIDE),
      main.animate(
        { opacity: [0, 1], translate: ['32px', '0px'] },
        { ...GLIDE, delay: MAIN_DELAY_MS, fill: 'backwards' },
      ),
    ]
    return () => animations.forEach((animation) => animation.cancel())
  }, [isActive])
  return { chatRef, mainRef }
}
