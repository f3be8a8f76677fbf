/*
 * Draws what lies over the preview while editing: the caption box, selection frames, the text
 * editor, and the guides or marquee of a running gesture. The boxes are computed during render
 * from the drafted project, the session's media and the playhead time, while useCanvasGestures
 * handles the presses and hands back the feedback to draw. The overlay element doubles as the
 * reference rectangle by which pointer positions become project points, so it has to cover the
 * canvas exactly.
 */
import { type EditorDocumentStore, findClipOnLayers, secondsToTicks } from '@kavrix/editor-document'
import { type MouseEvent, useEffect, useRef, useSyncExternalStore } from 'react'

import type { EditorHost } from '../../host/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { CanvasCaptionBox } from '../caption-editor/index.ts'
import { boxStyleOf, type CanvasBox, canvasBoxesAt, itemsInCell } from '../geometry/index.ts'
import { usePlayheadTime } from '../interaction/index.ts'
import { CanvasTextEditor } from '../text-editor/index.ts'
import { SelectionFrames } from './selection-frames.tsx'
import { type GestureFeedback, itemSelectionOf, useCanvasGestures } from './use-canvas-gestures.ts'

type CanvasOverlayProps = {
  host: EditorHost
  editor: NativeEditorSession
  scale: number
  store: EditorDocumentStore
  editingText: string | undefined
  onEditTextEnd: () => void
  onDoubleClickItem: (hit: CanvasBox) => void
}

export function CanvasOverlay({
  host,
  editor,
  scale,
  store,
  editingText,
  onEditTextEnd,
  onDoubleClickItem,
}: CanvasOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null)
  const { feedback, pressCanvas, pressHandle, hitAt } = useCanvasGestures(
    host,
    editor,
    scale,
    overlay,
  )
  // A draft wins over the host's project, so the frames follow a drag before it is committed.
  const shown = useSyncExternalStore(store.subscribeDraft, store.getDraft) ?? host.project
  const ticks = secondsToTicks(usePlayheadTime(editor))
  const selection = itemSelectionOf(host.selection)
  // The frame is planned here only when items are selected, which spares that work on playhead
  // changes with nothing to outline.
  const boxes = selection.ids.length > 0 ? canvasBoxesAt(shown, editor.getMedia(), ticks) : []
  // The text being edited gets no frame or handles; other selected items keep theirs.
  const selected = itemsInCell(boxes, selection).filter(({ item }) => item.id !== editingText)

  const edited = editableTextOf(host, editingText)
  // The text can be deselected, removed or locked while it is being edited. The editor then
  // disappears at once, and the effect tells the owner of editingText afterwards, since the
  // owner's state must not be changed during render.
  const hasLostText = editingText !== undefined && !edited
  useEffect(() => {
    if (hasLostText) onEditTextEnd()
  }, [hasLostText, onEditTextEnd])

  function openHit(event: MouseEvent): void {
    const hit = hitAt(event)
    if (!hit) return
    // Replaces the selection with the one item hit, even if several were selected, before the
    // double click is passed on. The cell key is added only for a layout cell, and cell 0 counts
    // as one.
    host.select({
      kind: 'items',
      ids: [hit.item.id],
      ...(hit.cell !== undefined && { cell: hit.cell }),
    })
    onDoubleClickItem(hit)
  }

  return (
    <div
      ref={overlay}
      data-canvas-overlay
      className="absolute inset-0 touch-none select-none"
      onPointerDown={(event) => {
        if (event.button !== 0) return
        // Text editing ends before the press is handled, because pressCanvas may change the
        // selection that the edited text depends on.
        if (editingText !== undefined) onEditTextEnd()
        pressCanvas(event)
      }}
      onDoubleClick={openHit}
    >
      <CanvasCaptionBox host={host} scale={scale} ticks={ticks} project={shown} />
      <SelectionFrames
        selected={selected}
        scale={scale}
        rotation={feedback.rotation}
        onPress={pressHandle}
      />
      {edited && (
        <CanvasTextEditor
          key={edited.id}
          host={host}
          media={editor.getMedia()}
          clip={edited}
          ticks={ticks}
          scale={scale}
          onDone={onEditTextEnd}
        />
      )}
      <GestureMarks feedback={feedback} scale={scale} />
    </div>
  )
}

/**
 * Gives the text item only while it is selected, still in the project and on an unlocked layer. It
 * looks in the host's project, not in the draft.
 */
function editableTextOf({ project, selection }: EditorHost, id: string | undefined) {
  if (id === undefined || !itemSelectionOf(selection).ids.includes(id)) return undefined
  const found = findClipOnLayers(project, id)
  return found?.item.kind === 'text' && !found.layer.locked ? found.item : undefined
}

const GUIDE = 'pointer-events-none absolute border-dashed border-brand-pink'

/**
 * Guides are in project pixels and are scaled here. They are compared with undefined because a
 * guide at 0, the left or top edge of the display, is a real one.
 */
function GestureMarks({
  feedback: { snap, marquee },
  scale,
}: {
  feedback: GestureFeedback
  scale: number
}) {
  return (
    <>
      {snap?.vertical !== undefined && (
        <div
          data-guide="vertical"
          className={`${GUIDE} inset-y-0 border-l`}
          style={{ left: snap.vertical * scale }}
        />
      )}
      {snap?.horizontal !== undefined && (
        <div
          data-guide="horizontal"
          className={`${GUIDE} inset-x-0 border-t`}
          style={{ top: snap.horizontal * scale }}
        />
      )}
      {marquee && (
        <div
          className="pointer-events-none absolute border border-main-solid bg-main-solid/15"
          style={boxStyleOf(marquee, scale)}
        />
      )}
    </>
  )
}
