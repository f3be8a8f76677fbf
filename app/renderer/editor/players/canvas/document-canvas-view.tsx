import type { EditorDocumentStore } from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { CanvasStage, useOutsideDeselect } from '../../canvas/index.ts'
import { LayoutBoundaries } from '../../framing/index.ts'
import { shortcutCommandFor } from '../../shell/shortcuts/index.ts'
import type { DocumentCanvas } from './use-document-canvas.ts'

type Size = { width: number; height: number }

type DocumentCanvasViewProps = { canvas: DocumentCanvas; isReadOnly?: boolean }

/** A slip of the hand on the stage is saved like everything else, and nothing else takes it back. */
function useHistoryKeys(store: EditorDocumentStore, isEnabled: boolean): void {
  const travel = useEffectEvent((event: KeyboardEvent) => {
    const command = shortcutCommandFor(event)
    if (event.defaultPrevented || (command !== 'undo' && command !== 'redo')) return
    event.preventDefault()
    store[command]()
  })
  useEffect(() => {
    if (!isEnabled) return undefined
    const listener = (event: KeyboardEvent) => travel(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [isEnabled])
}

/** In pixels: the browser rounds the edges of a frame and those of the picture in it apart. */
const OVERLAP = 1 / 16

/** As large as fits. A frame of the same shape is covered, so that no line of it stays in sight. */
function stageScaleOf(box: Size, display: Size): number {
  const [fitting, covering] = [box.width / display.width, box.height / display.height].toSorted(
    (a, b) => a - b,
  ) as [number, number]
  const isSameShape = (covering - fitting) * Math.max(display.width, display.height) < 1
  return isSameShape ? covering + OVERLAP / Math.min(display.width, display.height) : fitting
}

/** Fills its parent, with the stage as large as fits. */
export function DocumentCanvasView({ canvas, isReadOnly = false }: DocumentCanvasViewProps) {
  const { t } = useTranslation('native-editor')
  const { host, store, canvasRef, processing, editingText, endTextEditing } = canvas
  const boxRef = useRef<HTMLDivElement>(null)
  const [box, setBox] = useState({ width: 0, height: 0 })
  useOutsideDeselect(host)
  useHistoryKeys(store, !isReadOnly)

  useLayoutEffect(() => {
    const element = boxRef.current
    if (!element) return undefined
    setBox({ width: element.clientWidth, height: element.clientHeight })
    // Whole pixels alone would leave a line of the frame in sight.
    const observer = new ResizeObserver(([entry]) => {
      const { width, height } = entry!.contentRect
      setBox({ width, height })
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [])

  const scale = stageScaleOf(box, host.project.display)
  return (
    <div ref={boxRef} className="relative size-full">
      <div className="absolute inset-0 flex items-center justify-center">
        <CanvasStage
          host={host}
          store={store}
          scale={scale}
          canvasRef={canvasRef}
          label={t('preview')}
          processing={processing}
          editingText={editingText}
          onEditTextEnd={endTextEditing}
          isReadOnly={isReadOnly}
        >
          <LayoutBoundaries host={host} scale={scale} />
        </CanvasStage>
      </div>
    </div>
  )
}
