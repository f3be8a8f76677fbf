/*
 * Registers a canvas with the editor session under an id and takes it out again on unmount or when
 * an input of the registration changes. The snapshot travels through a ref that the session reads
 * by a getter, so a new composition needs no new registration, while a new id, time, place or size
 * does.
 */
import type { Tick } from '@kavrix/editor-document'
import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { type CSSProperties, useEffect, useLayoutEffect, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'

export type PreviewViewCanvasProps = {
  editor: NativeEditorSession | undefined
  /** Anything but "editor", which is the main picture's. */
  id: string
  snapshot: CompositionSnapshot
  stillTicks: Tick | 'playhead'
  /** Stills with a lower place are decoded first. */
  place?: number
  width: number
  height: number
  className?: string
  style?: CSSProperties
}

/** A further picture that the editor's preview draws in its own pass. */
export function PreviewViewCanvas({
  editor,
  id,
  snapshot,
  stillTicks,
  place = 0,
  width,
  height,
  className,
  style,
}: PreviewViewCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const latest = useRef(snapshot)
  // Has no dependency list, so it runs after every commit, and as a layout effect it comes before
  // the effect below: `getSnapshot` finds the current snapshot from the first call on.
  useLayoutEffect(() => {
    latest.current = snapshot
  })

  useEffect(() => {
    // A NaN size fails this test too.
    if (!editor || !canvas.current || !(width > 0 && height > 0)) return undefined
    editor.setView(id, {
      output: canvas.current,
      getSnapshot: () => latest.current,
      size: { width, height },
      time: stillTicks === 'playhead' ? stillTicks : { stillTicks, place },
    })
    return () => editor.setView(id, undefined)
  }, [editor, id, stillTicks, place, width, height])

  return (
    <canvas
      ref={canvas}
      aria-hidden
      className={cn('block', className)}
      style={{ width, height, ...style }}
    />
  )
}
