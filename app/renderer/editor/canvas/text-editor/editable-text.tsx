/*
 * An editable element whose children are rebuilt whenever its value changes. An input is read back
 * from the DOM as text and range, noted in the typing history and handed to `onType`; when the new
 * value returns as a prop, the layout effect draws it and restores the caret. The selection is
 * also kept in `textEditingSelection`, where the emphasis keys look it up. While an input method
 * composes text, both reading and redrawing wait.
 */
import {
  type CSSProperties,
  type KeyboardEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'

import { historyKeyOf } from '../interaction/index.ts'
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
import { createTypingHistory, type Typed, type TypingInput } from './typing-history.ts'

const EMPHASIS_KEYS: Record<string, Emphasis | undefined> = { b: 'bold', i: 'italic' }

const endOf = ({ length }: string): TextRange => ({ start: length, end: length })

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
  // Set only during a composition. It holds the text and range from before, so that the whole
  // composition becomes one step of the history.
  const composition = useRef<{ before: Typed }>(undefined)
  const [history] = useState(createTypingHistory)
  const rangeAfterTravel = useRef<TextRange>(undefined)

  useLayoutEffect(() => {
    const element = field.current!
    // Replacing the children now would take away the nodes that the browser is composing in.
    if (composition.current) return
    // Has to be read before the children are replaced, which loses the selection. After an undo or
    // redo the history's range wins, because the DOM still has the selection of the text that is
    // about to go.
    const range = rangeAfterTravel.current ?? selectedRangeOf(element) ?? endOf(value)
    rangeAfterTravel.current = undefined
    const isFocused = hasFocus(element)
    renderContent(element, value, snapshot, fontScale)
    alignBaseline(element, baseline)
    // Without the focus, this would pull the page's selection over here while a panel is in use.
    if (isFocused) selectRange(element, range)
    storeSelection(element, clipId)
    paintStoredSelection(element, clipId)
  }, [clipId, value, snapshot, fontScale, baseline])

  // Layout effects run first, so the element already has its text when all of it is selected here.
  // The range is stored by hand because `selectionchange` only fires later.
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

  /** The selection from before an input is the stored one, until the page hears of the new one. */
  const typedBefore = (): Typed => ({ value, range: textEditingSelection.get() ?? endOf(value) })

  function read(element: HTMLElement, before: Typed, input: TypingInput): void {
    const typed = { value: editableText(element), range: selectedRangeOf(element) ?? endOf(value) }
    history.note(before, typed, input)
    onType(typed.value)
  }

  function handleKey(event: KeyboardEvent<HTMLElement>): void {
    // Bubbling handlers further up do not hear the keys typed here, not even during a composition.
    event.stopPropagation()
    if (composition.current) return
    if (event.key === 'Escape') props.onEscape()
    const direction = historyKeyOf(event)
    if (direction) {
      // The browser's own undo does not fit the rebuilt children, so it is stopped even when the
      // history has no step to give.
      event.preventDefault()
      const typed = history[direction]({
        value,
        range: selectedRangeOf(event.currentTarget) ?? endOf(value),
      })
      // Left for the layout effect, which picks it up once the value from `onType` has come back.
      rangeAfterTravel.current = typed?.range
      if (typed) onType(typed.value)
    }
    // Lower case lets the shortcut work with Caps Lock on.
    const emphasis = EMPHASIS_KEYS[event.key.toLowerCase()]
    if (!emphasis || !(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey) return
    event.preventDefault()
    // A `selectionchange` may still be on its way, so the range is stored first. A bare caret
    // makes `rangeFor` return undefined, and `toggleEmphasis` then looks at every run.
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
      onInput={({ currentTarget, nativeEvent }) => {
        if (!composition.current) read(currentTarget, typedBefore(), nativeEvent as InputEvent)
      }}
      onCompositionStart={() => (composition.current = { before: typedBefore() })}
      onCompositionEnd={({ currentTarget, data }) => {
        const before = composition.current?.before ?? typedBefore()
        // Cleared before the reading, since the layout effect would otherwise skip the redraw that
        // follows from it.
        composition.current = undefined
        read(currentTarget, before, { inputType: 'insertFromComposition', data })
      }}
      onFocus={({ currentTarget }) => {
        const stored = textEditingSelection.get()
        // When the focus returns from a panel, the stored range is selected again; that of another
        // clip is left alone.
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
