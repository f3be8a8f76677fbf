/*
 * Lays an editable element over a text clip on the canvas. The typed value goes into a copy of the
 * project, and both the snapshot and the box are worked out from that copy, so the frame follows
 * the text before it is applied. Typing goes back through `useTypedText`, which shows it as a
 * draft; a blur applies it and Escape calls `onDone`.
 */
import { setItemText, type TextClip, textClipById, type Tick } from '@kavrix/editor-document'
import { useMemo } from 'react'

import { editOf, type EditorHost } from '../../host/index.ts'
import { boxStyleOf, canvasBoxesAt, type OpenedMediaMap } from '../geometry/index.ts'
import { EditableText } from './editable-text.tsx'
import { richTextSnapshot } from './rich-text-snapshot.ts'
import { toggleEmphasis } from './text-edits.ts'
import { textInsetsOf } from './text-insets.ts'
import { useTypedText } from './use-typed-text.ts'

/** Screen pixels on each side, so that rounding never wraps a line that the renderer keeps whole. */
const WRAP_TOLERANCE = 0.5

type CanvasTextEditorProps = {
  host: EditorHost
  media: OpenedMediaMap
  clip: TextClip
  ticks: Tick
  scale: number
  onDone: () => void
}

/** Edits a text where it stands: the preview keeps its backgrounds, and this shows its letters. */
export function CanvasTextEditor({
  host,
  media,
  clip,
  ticks,
  scale,
  onDone,
}: CanvasTextEditorProps) {
  const { value, type, apply } = useTypedText(host, clip)
  const { project, snapshot } = useMemo(() => {
    const project = setItemText(host.project, clip.id, value)
    const { text } = textClipById(project, clip.id)
    return { project, snapshot: richTextSnapshot(text, project.palette?.slots) }
  }, [host.project, clip.id, value])
  const box = canvasBoxesAt(project, media, ticks).find(({ item }) => item.id === clip.id)?.box
  // The clip has no box at these ticks, so there is nothing to lay the field over.
  if (!box) return null

  // An intrinsic text is also scaled by its transform's height: at a scale of 0.5 and a height of
  // 2, a text pixel takes one screen pixel. In the other modes the canvas scale counts alone.
  const fontScale = scale * (clip.sizing.mode === 'intrinsic' ? clip.transform.height : 1)
  const insets = textInsetsOf(clip, snapshot, box)
  const { align, textTransform } = clip.text.style
  return (
    <div
      className="absolute outline-2 -outline-offset-2 outline-main-solid"
      style={{
        ...boxStyleOf(box, scale),
        minWidth: 4,
        minHeight: snapshot.linePitchPx * fontScale,
      }}
      onPointerDown={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
    >
      <EditableText
        clipId={clip.id}
        value={value}
        snapshot={snapshot}
        fontScale={fontScale}
        baseline={insets.baseline * fontScale}
        style={{
          insetInline: -WRAP_TOLERANCE,
          paddingLeft: insets.left * fontScale,
          paddingRight: insets.right * fontScale,
          textAlign: align ?? 'left',
          textTransform,
          whiteSpace: snapshot.style.wordWrap ? 'pre-wrap' : 'pre',
          overflowWrap: 'normal',
        }}
        onType={type}
        onBlur={apply}
        onEscape={onDone}
        onEmphasis={(emphasis, range) => {
          // The range counts characters of the text as typed, so that text has to be in the
          // document before the emphasis is.
          apply()
          host.run(() => host.apply(editOf((now) => toggleEmphasis(now, clip.id, emphasis, range))))
        }}
      />
    </div>
  )
}
