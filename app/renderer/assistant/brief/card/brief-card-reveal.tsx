import { motion, useReducedMotion } from 'motion/react'
import { type ReactNode, useEffect, useState } from 'react'

import { STANDARD_EASE } from '../../cards/index.ts'

const shownBriefs = new Set<string>()

/** Lets a brief grow into the thread the first time that this page shows it. */
export function BriefCardReveal({
  revealKey,
  children,
}: {
  revealKey: string
  children: ReactNode
}) {
  const isStill = useReducedMotion()
  const [isNew] = useState(() => !isStill && !shownBriefs.has(revealKey))
  useEffect(() => void shownBriefs.add(revealKey), [revealKey])
  return (
    <motion.div
      className="w-full"
      initial={isNew && { height: 0, overflow: 'hidden' }}
      animate={{ height: 'auto', transitionEnd: { overflow: 'visible' } }}
      transition={{ duration: 0.45, ease: STANDARD_EASE }}
    >
      <motion.div
        initial={isNew && { opacity: 0, y: 12 }}
        animate={{ opacity: 1, y: 0 }}
        transition={{ duration: 0.4, delay: 0.1, ease: STANDARD_EASE }}
      >
        {children}
      </motion.div>
    </motion.div>
  )
}
