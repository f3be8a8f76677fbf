import { type CSSProperties, type KeyboardEvent, useEffect, useLayoutEffect, useRef } from 'react'

import { editableText, selectedRangeOf, selectRange } from './editable-dom.ts'
import { alignBaseline, renderContent } from './render-content.ts'
import type { RichTextSnapshot } from './rich-text-snapshot.ts'
import {
  forgetSelection,
  hasFocus,
  paintStoredSelection,
  storeSelection,
} from './stored-selection.ts'
import { textEditingSelection, type TextRange } from './text-editing-selection.ts'
import type { Emphasis } from './text-edits.ts'

const EMPHASIS_KEYS: Record<string, Emphasis | undefined> = { b: 'bold', i: 'italic' }

type EditableTextProps = {
  clipId: string
  value: string
  snapshot: RichTextSnapshot
  fontScale: number
  /** Screen pixels from the top of the frame. */
  baseline: number
  style: CSSProperties
  onType: (value: string) => void
  onEmphasis: (emphasis: Emphasis, range: TextRange | undefined) => void
  onBlur: () => void
  onEscape: () => void
}

/** React leaves the children alone: the browser edits them, and they are rebuilt from the value. */
export function EditableText(props: EditableTextProps) {
  const { clipId, value, snapshot, fontScale, baseline, onType } = props
  const field = useRef<HTMLDivElement>(null)
  const isComposing = useRef(false)

  useLayoutEffect(() => {
    const element = field.current!
    if (isComposing.current) return
    const atEnd = { start: value.length, end: value.length }
    const range = hasFocus(element) ? (selectedRangeOf(element) ?? atEnd) : undefined
    renderContent(element, value, snapshot, fontScale)
    alignBaseline(element, baseline)
    if (range) selectRange(element, range)
    storeSelection(element, clipId)
    paintStoredSelection(element, clipId)
  }, [clipId, value, snapshot, fontScale, baseline])

  useEffect(() => {
    const element = field.current!
    const store = () => storeSelection(element, clipId)
    element.focus({ preventScroll: true })
    selectRange(element, { start: 0, end: editableText(element).length })
    store()
    document.addEventListener('selectionchange', store)
    return () => {
      document.removeEventListener('selectionchange', store)
      forgetSelection()
    }
  }, [clipId])

  function handleKey(event: KeyboardEvent<HTMLElement>): void {
    event.stopPropagation()
    if (isComposing.current) return
    if (event.key === 'Escape') props.onEscape()
    const emphasis = EMPHASIS_KEYS[event.key.toLowerCase()]
    if (!emphasis || !(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey) return
    event.preventDefault()
    storeSelection(event.currentTarget, clipId)
    props.onEmphasis(emphasis, textEditingSelection.rangeFor(clipId))
  }

  return (
    <div
      ref={field}
      role="textbox"
      aria-multiline
      aria-label={value}
      contentEditable="plaintext-only"
      spellCheck={false}
      tabIndex={0}
      className="absolute min-h-full cursor-text leading-[0] outline-none select-text selection:bg-text-selection"
      style={props.style}
      onKeyDown={handleKey}
      onInput={({ currentTarget }) => !isComposing.current && onType(editableText(currentTarget))}
      onCompositionStart={() => (isComposing.current = true)}
      onCompositionEnd={({ currentTarget }) => {
        isComposing.current = false
        onType(editableText(currentTarget))
      }}
      onFocus={({ currentTarget }) => {
        const stored = textEditingSelection.get()
        if (stored?.clipId === clipId) selectRange(currentTarget, stored)
        paintStoredSelection(currentTarget, clipId)
      }}
      onBlur={({ currentTarget }) => {
        // When only the window lost the focus, the caret stays where it is.
        if (!hasFocus(currentTarget) && selectedRangeOf(currentTarget))
          getSelection()?.removeAllRanges()
        props.onBlur()
        paintStoredSelection(currentTarget, clipId)
      }}
    />
  )
}
