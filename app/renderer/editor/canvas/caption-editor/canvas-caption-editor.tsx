/*
 * Shows a text field in place of a caption block, styled to match the drawn words. Each change is
 * reported through `onType`, and the end through `onFinish`, once. Enter, losing the focus and
 * leaving apply the text; Escape gives it up.
 */
import type { Composition } from '@kavrix/editor-document'
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'

import { useBeforeLeaving } from '../interaction/index.ts'
import { richTextSnapshot, textStyleToCss } from '../text-editor/index.ts'
import type { CaptionCanvasBox } from './caption-boxes.ts'
import { captionsOfClip } from './caption-edits.ts'

type CanvasCaptionEditorProps = {
  /** As it was when the editing began. */
  project: Composition
  block: CaptionCanvasBox
  scale: number
  onType: (typed: string) => void
  /** Without a text, nothing is to change. */
  onFinish: (typed: string | undefined) => void
}

export function CanvasCaptionEditor(props: CanvasCaptionEditorProps) {
  const { project, block, scale, onFinish } = props
  const [typed, setTyped] = useState(block.text)
  const field = useRef<HTMLTextAreaElement>(null)
  // A ref, not state: the blur can arrive before the next render, and it has to see the new value
  // at once.
  const isFinished = useRef(false)
  // Depends on the project and block from the start of the editing, so typing does not rebuild the
  // style.
  const { snapshot, settings } = useMemo(() => {
    const { settings } = captionsOfClip(project, block.clip.id)
    const definition = { value: block.text, style: settings.style, runs: [] }
    return { settings, snapshot: richTextSnapshot(definition, project.palette?.slots) }
  }, [project, block])

  function finish(isApplying: boolean): void {
    // Removing the field makes it lose the focus, which must not apply what Escape gave up.
    if (isFinished.current) return
    isFinished.current = true
    // An unchanged text counts as no edit, so opening and closing the field stores nothing.
    onFinish(isApplying && typed !== block.text ? typed : undefined)
  }

  function handleKey(event: KeyboardEvent): void {
    // Keeps typed keys from reaching shortcuts further up the tree.
    event.stopPropagation()
    // While an input method is composing, Enter and Escape belong to it and must not close the
    // field.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Escape') finish(false)
    // Shift+Enter falls through to the browser and adds a line break.
    if (event.key !== 'Enter' || event.shiftKey) return
    event.preventDefault()
    finish(true)
  }

  useBeforeLeaving(() => finish(true))
  useEffect(() => {
    // Focusing without scrolling keeps the canvas from jumping under the user.
    field.current?.focus({ preventScroll: true })
    field.current?.select()
  }, [])

  const { style, linePitchPx } = snapshot
  // The captions' own vertical scale enlarges the letters too: 0.2 on screen with a `scaleY` of
  // 1.5 gives 0.3. A padding of 10 at a render scale of 2 then becomes 6px.
  const fontScale = scale * (settings.placement.scaleY ?? 1)
  const padding = style.boxPadding?.map((edge) => `${edge * style.renderScale * fontScale}px`)
  return (
    <textarea
      ref={field}
      aria-label={block.text}
      value={typed}
      spellCheck={false}
      className="absolute field-sizing-content -translate-1/2 resize-none overflow-hidden bg-transparent text-center whitespace-pre outline-2 outline-main-solid select-text selection:bg-text-selection"
      style={{
        left: block.box.x * scale,
        top: block.box.y * scale,
        rotate: `${block.box.rotation}rad`,
        ...textStyleToCss(style, {}, linePitchPx, fontScale),
        minWidth: block.box.width * scale,
        padding: padding?.join(' '),
        textTransform: settings.style.textTransform,
      }}
      onChange={({ target }) => {
        setTyped(target.value)
        props.onType(target.value)
      }}
      onKeyDown={handleKey}
      onBlur={() => finish(true)}
      onPointerDown={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
    />
  )
}
