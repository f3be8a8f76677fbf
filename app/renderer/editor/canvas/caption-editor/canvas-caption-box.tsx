/*
 * Lays an invisible, draggable box over each caption block on screen and swaps it for a text field
 * on double-click. Moves and the hiding of captions during editing go through the host's draft, so
 * the canvas previews them. The end of a gesture or of an edit either commits one edit or drops
 * the draft.
 */
import { type Composition, findClip, type ProjectEdit, type Tick } from '@kavrix/editor-document'
import { type PointerEvent, useState } from 'react'

import { cn } from '../../../design-system/index.ts'
import {
  captionGenerationStore,
  type CaptionTarget,
  useCaptionFonts,
} from '../../captions/index.ts'
import { commitDraft, draftEdit, type EditorHost, newestProjectOf } from '../../host/index.ts'
import { boxStyleOf } from '../geometry/index.ts'
import { usePointerDrag } from '../interaction/index.ts'
import { CanvasCaptionEditor } from './canvas-caption-editor.tsx'
import { type CaptionCanvasBox, captionCanvasBoxes } from './caption-boxes.ts'
import { hideClipCaptions, moveCaptions, retypeCaption } from './caption-edits.ts'

/** In client pixels. */
const captionDragThreshold = 3

type CanvasCaptionBoxProps = {
  host: EditorHost
  scale: number
  ticks: Tick
  /** With the draft in it. */
  project: Composition
}

/** The captions on screen: a drag moves them, a double-click opens their words. */
export function CanvasCaptionBox({ host, scale, ticks, project }: CanvasCaptionBoxProps) {
  // `project` is the one from before the captions were hidden, since the field still needs their
  // settings.
  const [editing, setEditing] = useState<{ block: CaptionCanvasBox; project: Composition }>()
  const startDrag = usePointerDrag()
  useCaptionFonts(host.project)
  const selectedId = host.selection.kind === 'caption' ? host.selection.clipId : undefined

  function press(event: PointerEvent, clipId: string): void {
    if (event.button !== 0) return
    event.stopPropagation()
    if (selectedId !== clipId) host.select({ kind: 'caption', clipId })
    // Read once per press, so a drag keeps its target even if the setting changes meanwhile.
    const { applyToAll } = captionGenerationStore.get()
    const target: CaptionTarget = applyToAll ? { kind: 'all' } : { kind: 'clip', clipId }
    // Stays undefined until the threshold is passed, so a plain click commits nothing.
    let edit: ProjectEdit | undefined
    // The clip or its captions may be deleted while the pointer is down. Asking the newest project
    // keeps the drag from bringing them back.
    const isHeld = () => {
      const clip = findClip(newestProjectOf(host), clipId)
      return clip?.kind === 'video' && clip.captioned !== undefined
    }
    startDrag(event, {
      threshold: captionDragThreshold,
      onMove({ dx, dy }) {
        if (!isHeld()) return
        // Only the last edit is committed, so `dx` and `dy` must be the whole way from the press.
        // At a scale of 0.2, 10 screen pixels become 50 project pixels.
        edit = moveCaptions(clipId, target, { x: dx / scale, y: dy / scale })
        draftEdit(host, edit)
      },
      // Committing undefined drops the draft, which puts the captions back after a cancelled drag.
      onEnd: (outcome) =>
        edit && commitDraft(host, outcome === 'released' && isHeld() ? edit : undefined),
    })
  }

  function open(block: CaptionCanvasBox): void {
    host.run(() => {
      // Hides the drawn captions, which would otherwise show beneath the field.
      host.draft(hideClipCaptions(block.clip.id))
      setEditing({ block, project })
    })
  }

  return (
    <>
      {captionCanvasBoxes(project, ticks)
        .filter(({ clip }) => clip.id !== editing?.block.clip.id)
        .map((block) => (
          <div
            key={block.clip.id}
            role="group"
            aria-label={block.text}
            className={cn(
              'absolute cursor-move border-main-solid',
              block.clip.id === selectedId ? 'border-2' : 'hover:border',
            )}
            style={boxStyleOf(block.box, scale)}
            onPointerDown={(event) => press(event, block.clip.id)}
            onDoubleClick={(event) => {
              event.stopPropagation()
              open(block)
            }}
          />
        ))}
      {editing && (
        <CanvasCaptionEditor
          {...editing}
          scale={scale}
          onType={(typed) => host.run(() => host.keepTyped(retypeCaption(editing.block, typed)))}
          onFinish={(typed) => {
            setEditing(undefined)
            host.keepTyped()
            // Called even when nothing changed, because the draft that hides the captions has to
            // go.
            commitDraft(host, typed === undefined ? undefined : retypeCaption(editing.block, typed))
          }}
        />
      )}
    </>
  )
}
