import { motion, useReducedMotion } from 'motion/react'

import { cn, ShimmerText } from '../../../design-system/index.ts'
import { AssistantMark } from './assistant-mark.tsx'

const BOBBING = { y: [0, -2.5, 0], rotate: [-5, 5, -5], opacity: [0.7, 1, 0.7] }

export function ThinkingStatus({ label, className }: { label: string; className?: string }) {
  const isStill = useReducedMotion()
  return (
    <motion.div
      role="status"
      initial={{ opacity: 0, y: isStill ? 0 : 4 }}
      animate={{
        opacity: 1,
        y: 0,
        transition: { duration: 0.2, delay: 0.15, ease: [0.23, 1, 0.32, 1] },
      }}
      exit={{ opacity: 0, transition: { duration: 0 } }}
      className={cn('flex h-7 items-center gap-3 text-body-1', className)}
    >
      <motion.span
        className="flex"
        animate={isStill ? undefined : BOBBING}
        transition={{ duration: 1.6, repeat: Infinity, ease: 'easeInOut' }}
      >
        <AssistantMark size="md" intent="main" />
      </motion.span>
      <ShimmerText className="mx-0">{label}</ShimmerText>
    </motion.div>
  )
}
