import { useEffect, useEffectEvent, useState } from 'react'

import { isFileDrag } from './file-drag.ts'

/** Takes the files that no drop area of its own has taken. True while some are dragged over. */
export function useWindowFileDrop(onDrop: (transfer: DataTransfer) => void): boolean {
  // Every element that the pointer crosses reports an entering and a leaving of its own.
  const [depth, setDepth] = useState(0)
  const handOn = useEffectEvent(onDrop)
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
      if (event.dataTransfer?.files.length) handOn(event.dataTransfer)
    })
    window.addEventListener('blur', () => setDepth(0), { signal })
    return () => listening.abort()
  }, [])
  return depth > 0
}
