import { AnimatePresence, motion, useIsPresent, useReducedMotion } from 'motion/react'
import type { ReactNode } from 'react'

export const STANDARD_EASE = [0.22, 1, 0.36, 1] as const
export const STRONG_EASE = [0.23, 1, 0.32, 1] as const

type FoldProps = {
  seconds?: number
  ease?: typeof STANDARD_EASE | typeof STRONG_EASE | 'easeOut'
  children: ReactNode
}

/** Unfolds when it gets content and folds away when it loses it; what it starts with is simply there. */
export function Fold({ children, ...timing }: FoldProps) {
  return (
    <AnimatePresence initial={false}>
      {children && (
        <FoldPanel key="panel" {...timing}>
          {children}
        </FoldPanel>
      )}
    </AnimatePresence>
  )
}

function FoldPanel({ seconds = 0.3, ease = STANDARD_EASE, children }: FoldProps) {
  const isStill = useReducedMotion()
  const isPresent = useIsPresent()
  const folded = { height: 0, opacity: 0, overflow: 'hidden' }
  return (
    <motion.div
      // What is leaving still holds the handlers of its last render.
      inert={!isPresent}
      initial={folded}
      animate={{ height: 'auto', opacity: 1, transitionEnd: { overflow: 'visible' } }}
      exit={folded}
      transition={{ duration: isStill ? 0 : seconds, ease }}
    >
      {children}
    </motion.div>
  )
}

type SwapProps = {
  id: string
  shift?: number
  seconds: number
  className?: string
  children: ReactNode
}

/** Fades the old content out and the new one in whenever the id changes. */
export function Swap({ id, shift = 0, seconds, className, children }: SwapProps) {
  const y = useReducedMotion() ? 0 : shift
  return (
    <AnimatePresence mode="wait" initial={false}>
      <motion.span
        key={id}
        className={className}
        initial={{ opacity: 0, y }}
        animate={{ opacity: 1, y: 0 }}
        exit={{ opacity: 0, y: -y }}
        transition={{ duration: seconds, ease: 'easeOut' }}
      >
        {children}
      </motion.span>
    </AnimatePresence>
  )
}
