import { type Composition, locateItem } from '@kavrix/editor-document'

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

/** What the project still holds of a selection: undo and redo take items away without asking. */
export function presentSelectionOf(
  project: Composition,
  selection: EditorSelection,
): EditorSelection {
  const isPresent = (id: string) => locateItem(project, id) !== undefined
  if (selection.kind !== 'items') return isPresent(selection.clipId) ? selection : emptySelection
  const ids = selection.ids.filter(isPresent)
  return ids.length === selection.ids.length ? selection : { kind: 'items', ids }
}
