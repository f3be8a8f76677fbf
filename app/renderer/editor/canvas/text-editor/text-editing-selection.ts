/** In UTF-16 code units; the start is never after the end. */
export type TextRange = { start: number; end: number }

type ClipTextRange = TextRange & { clipId: string }

let selection: ClipTextRange | undefined

/** What is selected in the text on the canvas. It outlasts the focus, so panels can style it. */
export const textEditingSelection = {
  get: () => selection,
  set(next: ClipTextRange | undefined): void {
    selection = next
  },
  rangeFor(clipId: string): TextRange | undefined {
    if (selection?.clipId !== clipId || selection.start === selection.end) return undefined
    return { start: selection.start, end: selection.end }
  },
}
