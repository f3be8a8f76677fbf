import { FileVideoIcon } from 'lucide-react'
import { AnimatePresence, motion, useReducedMotion } from 'motion/react'
import { createPortal } from 'react-dom'

import { useWindowFileDrop } from '../../features/chat-kit/index.ts'

export function FileDropOverlay({
  title,
  description,
  onFiles,
}: {
  title: string
  description: string
  onFiles: (files: File[]) => void
}) {
  const isShown = useWindowFileDrop(({ files }) => onFiles([...files]))
  const isStill = useReducedMotion()
  return createPortal(
    <AnimatePresence>
      {isShown && (
        <motion.div
          initial={{ opacity: 0 }}
          animate={{ opacity: 1 }}
          exit={{ opacity: 0 }}
          transition={{ duration: isStill ? 0 : 0.15 }}
          className="pointer-events-none fixed inset-0 z-toast flex bg-background/80 p-4 backdrop-blur-md"
        >
          <div className="flex flex-1 flex-col items-center justify-center gap-2 rounded-card border-2 border-dashed border-main/45 text-center">
            <span className="mb-3 grid size-16 place-items-center rounded-full bg-main-container text-on-main-container">
              <FileVideoIcon aria-hidden className="size-7" />
            </span>
            <p className="text-headline-1">{title}</p>
            <p className="text-body-1 text-on-surface-muted">{description}</p>
          </div>
        </motion.div>
      )}
    </AnimatePresence>,
    document.body,
  )
}
