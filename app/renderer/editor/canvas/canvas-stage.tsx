/*
 * Draws the preview: a canvas sized to the project's display times `scale`, inside the surface
 * that takes dropped media, with the interactive overlay on top. The overlay is left out when the
 * host has no editor or the stage is read-only, which leaves a plain picture. Double-clicks
 * reported by the overlay are turned into host actions here.
 */
import { type EditorDocumentStore, isFramedClip } from '@kavrix/editor-document'
import type { ReactNode, Ref } from 'react'

import type { EditorHost } from '../host/index.ts'
import { CanvasSurface, type ProcessingMark } from './canvas-surface.tsx'
import type { CanvasBox } from './geometry/index.ts'
import { CanvasOverlay } from './overlay/index.ts'

export type CanvasStageProps = {
  host: EditorHost
  store: EditorDocumentStore
  /** Screen pixels for each pixel of the project. */
  scale: number
  canvasRef: Ref<HTMLCanvasElement>
  label: string
  processing: readonly ProcessingMark[]
  /**
   * Id of the text item whose field is open, or undefined when none is.
   */
  editingText: string | undefined
  onEditTextEnd: () => void
  isReadOnly?: boolean
  children?: ReactNode
}

export function CanvasStage({
  host,
  store,
  scale,
  canvasRef,
  label,
  processing,
  editingText,
  onEditTextEnd,
  isReadOnly = false,
  children,
}: CanvasStageProps) {
  const { width, height } = host.project.display
  return (
    <CanvasSurface host={host} scale={scale} processing={processing}>
      <canvas
        ref={canvasRef}
        role="img"
        aria-label={label}
        className="block bg-black"
        style={{ width: width * scale, height: height * scale }}
      />
      {host.editor && !isReadOnly && (
        <CanvasOverlay
          host={host}
          editor={host.editor}
          scale={scale}
          store={store}
          editingText={editingText}
          onEditTextEnd={onEditTextEnd}
          onDoubleClickItem={(hit) => openItemEditor(host, hit)}
        />
      )}
      {children}
    </CanvasSurface>
  )
}

/**
 * A framed clip opens the crop panel if the host can show it; a text opens its field unless it is
 * locked. `host.editText` only reports the id: the owner of the state must pass it back as
 * `editingText`.
 */
function openItemEditor(host: EditorHost, { item, locked }: CanvasBox): void {
  if (isFramedClip(item) && host.canOpenPanel('crop')) host.run(() => host.openPanel('crop'))
  if (item.kind === 'text' && !locked) host.run(() => host.editText(item.id))
}
