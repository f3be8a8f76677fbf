export type EditorSelection =
  /** `cell` is a layout cell of the selected visual item. */
  | { kind: 'items'; ids: readonly string[]; cell?: number }
  /** A clip's captions, or one phrase of them by word index. */
  | { kind: 'caption'; clipId: string; phrase?: { first: number; count: number } }
  /** The transition that follows a clip. */
  | { kind: 'transition'; clipId: string }

export const emptySelection: EditorSelection = { kind: 'items', ids: [] }

export function hasSelection({ selection }: { selection: EditorSelection }): boolean {
  return selection.kind !== 'items' || selection.ids.length > 0
}
