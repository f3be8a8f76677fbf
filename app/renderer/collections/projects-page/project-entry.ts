import type { DragEvent, MouseEvent } from 'react'

import type { SidebarItem } from '../../shell/library/index.ts'
import type { DropTarget } from '../../shell/project-tree/index.ts'

export type ProjectEntryActions = {
  toggle: (id: string) => void
  /** While something is checked, a click checks instead of opening. */
  isSelecting: () => boolean
  rename: (item: SidebarItem) => void
  move: (item: SidebarItem) => void
  remove: (item: SidebarItem) => void
  startDrag: (item: SidebarItem, event: DragEvent) => void
  endDrag: (event: DragEvent) => void
  dropTargetOf: (id: string) => DropTarget
}

/** One project in the list, whichever way the list is shown. */
export type ProjectEntryProps = {
  item: SidebarItem
  href: string
  /** When it was edited, in words. */
  edited: string
  isChecked: boolean
  isDropOver: boolean
  actions: ProjectEntryActions
}

/** Makes an element carry a project and take others. */
export function draggingPropsOf({ item, actions }: Pick<ProjectEntryProps, 'item' | 'actions'>) {
  return {
    draggable: true,
    onDragStart: (event: DragEvent) => actions.startDrag(item, event),
    onDragEnd: actions.endDrag,
    onDragOver: (event: DragEvent) => actions.dropTargetOf(item.id).onDragOver(event),
    onDragLeave: (event: DragEvent) => actions.dropTargetOf(item.id).onDragLeave(event),
    onDrop: (event: DragEvent) => actions.dropTargetOf(item.id).onDrop(event),
  }
}

export function toggleInsteadOfOpening(
  event: MouseEvent,
  { item, actions }: Pick<ProjectEntryProps, 'item' | 'actions'>,
): void {
  if (!actions.isSelecting()) return
  event.preventDefault()
  actions.toggle(item.id)
}
