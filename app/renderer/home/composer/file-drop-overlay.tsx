import { FileVideoIcon } from 'lucide-react'
import { AnimatePresence, motion, useReducedMotion } from 'motion/react'
import { useEffect, useEffectEvent, useState } from 'react'
import { createPortal } from 'react-dom'

import { isFileDrag } from '../../features/chat-kit/index.ts'

type OnFiles = (files: File[]) => void

function useWindowFileDrag(onFiles: OnFiles): boolean {
  // Every element that the pointer crosses reports an entering and a leaving of its own.
  const [depth, setDepth] = useState(0)
  const handOn = useEffectEvent(onFiles)
  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    const on = (
      type: 'dragenter' | 'dragover' | 'dragleave' | 'drop',
      handle: (event: DragEvent) => void,
      capture = false,
    ) =>
      window.addEventListener(type, (event) => isFileDrag(event) && handle(event), {
        signal,
        capture,
      })
    on('dragenter', () => setDepth((count) => count + 1), true)
    on('dragleave', () => setDepth((count) => Math.max(0, count - 1)), true)
    on('drop', () => setDepth(0), true)
    on('dragover', (event) => event.preventDefault())
    on('drop', (event) => {
      // A dialog's own drop area has taken them.
      if (event.defaultPrevented) return
      event.preventDefault()
      if (event.dataTransfer?.files.length) handOn([...event.dataTransfer.files])
    })
    window.addEventListener('blur', () => setDepth(0), { signal })
    return () => listening.abort()
  }, [])
  return depth > 0
}

export function FileDropOverlay({
  title,
  description,
  onFiles,
}: {
  title: string
  description: string
  onFiles: OnFiles
}) {
  const isShown = useWindowFileDrag(onFiles)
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
