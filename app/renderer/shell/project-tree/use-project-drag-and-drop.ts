/*
 * Turns the browser's drag events into moves of projects between folders. A drag writes its ids to
 * the event's data transfer and keeps them in state as well: targets judge the state while the
 * pointer hovers, and the data transfer once something is dropped. A folder takes in what lies
 * elsewhere; a project passes the others on to its own folder, or asks for a group when it has
 * none. The hovered target is a single string, so at most one place is marked at a time, and the
 * end of a drag clears both states.
 */
import { type DragEvent, type DragEventHandler, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { isPendingFolder } from '../library/index.ts'
import {
  carriesProjects,
  readDraggedIds,
  showDragPicture,
  writeDraggedIds,
} from './dragged-projects.ts'

export type DropTarget = {
  onDragOver: DragEventHandler
  onDragLeave: DragEventHandler
  onDrop: DragEventHandler
}

export type ProjectDragOptions = {
  /** Dragging one of these drags them all. */
  checkedIds: ReadonlySet<string>
  nameOf: (collectionId: string) => string
  folderNameOf: (folderId: string) => string
  parentOf: ReadonlyMap<string, string>
  /** Answers whether the service has accepted the move. */
  moveToFolder: (collectionId: string, folderId: string | null) => Promise<boolean>
  /** Projects were dropped on one that lies in no folder. */
  onGroupRequested: (collectionIds: string[]) => void
  onDragMoved?: () => void
}

/**
 * Stands for the place outside any folder in hoveredTarget, where null already means that nothing
 * is hovered.
 */
const ROOT = 'root'

/** Drag projects onto folders, out of them, and onto each other. */
export function useProjectDragAndDrop({
  checkedIds,
  nameOf,
  folderNameOf,
  parentOf,
  moveToFolder,
  onGroupRequested,
  onDragMoved,
}: ProjectDragOptions) {
  const { t } = useTranslation('workspace')
  const [hoveredTarget, setHoveredTarget] = useState<string | null>(null)
  // Empty when the drag began in another window.
  const [draggedIds, setDraggedIds] = useState<readonly string[]>([])

  const folderOf = (collectionId: string) => parentOf.get(collectionId) ?? null
  // Leaves out the ids that a move to folderId would not change. With a and b in F1 and c in no
  // folder, F1 gives [c] and null gives [a, b].
  const idsOutside = (folderId: string | null, ids: readonly string[]) =>
    ids.filter((id) => folderOf(id) !== folderId)

  const moveAll = async (ids: readonly string[], folderId: string | null) => {
    // The moves run side by side, and the toast counts the accepted ones: of three with one
    // refused, it reports 2.
    const answers = await Promise.all(ids.map((id) => moveToFolder(id, folderId)))
    const count = answers.filter(Boolean).length
    if (count === 0) return
    const title =
      folderId === null
        ? t('projects.moved_to_root', { count })
        : t('projects.moved_to_folder', { count, folder: folderNameOf(folderId) })
    showToast({ status: 'success', title })
  }

  const dropTarget = (
    target: string,
    accepts: (ids: readonly string[]) => boolean,
    drop: (ids: readonly string[]) => void,
  ): DropTarget => ({
    onDragOver: (event) => {
      if (!carriesProjects(event.dataTransfer)) return
      // A refusal holds for what lies around the target as well: dropping a project on its own
      // folder must not take it out.
      event.stopPropagation()
      // While a drag hovers, the browser shows the types of its data but not the data, so the ids
      // have to come from the state. If that is empty, the target accepts for now and the drop
      // decides with the real ids.
      if (draggedIds.length > 0 && !accepts(draggedIds)) {
        setHoveredTarget(null)
        return
      }
      // Without this the browser takes the element for no drop target and sends it no drop event,
      // which is how the return above refuses.
      event.preventDefault()
      event.dataTransfer.dropEffect = 'move'
      setHoveredTarget(target)
    },
    onDragLeave: (event) => {
      // The browser also reports a leave when the pointer passes onto a child of the target.
      if (isStillInside(event)) return
      // Clears the mark only while it is this target's own, so that a leave does not wipe out the
      // mark of another.
      setHoveredTarget((current) => (current === target ? null : current))
    },
    onDrop: (event) => {
      setHoveredTarget(null)
      const ids = readDraggedIds(event.dataTransfer)
      // Whatever carries no projects is left untouched for other handlers.
      if (ids.length === 0) return
      event.preventDefault()
      event.stopPropagation()
      drop(ids)
    },
  })

  const dragEnd = ({ dataTransfer }: Pick<DragEvent | globalThis.DragEvent, 'dataTransfer'>) => {
    setDraggedIds([])
    setHoveredTarget(null)
    // The browser sets the effect to 'none' when the drag was cancelled or no target took it.
    // 'move' tells that a drop was taken, not that moveToFolder has answered yet.
    if (dataTransfer?.dropEffect === 'move') onDragMoved?.()
  }

  return {
    dragStartOf:
      (collectionId: string): DragEventHandler =>
      ({ currentTarget, dataTransfer }) => {
        // An unchecked project is dragged alone, even while others are checked.
        const ids = checkedIds.has(collectionId) ? [...checkedIds] : [collectionId]
        writeDraggedIds(dataTransfer, ids)
        const picture =
          ids.length === 1
            ? nameOf(collectionId) || t('project.naming')
            : t('projects.drag_many', { count: ids.length })
        showDragPicture(dataTransfer, picture)
        setDraggedIds(ids)
        // A drop may take the element out of the page, where no handler of the page hears it.
        const endOutsidePage = (event: Event) => {
          // An element still in the page is left to the returned dragEnd; handling it here too
          // could call onDragMoved twice.
          if (!currentTarget.isConnected) dragEnd(event as globalThis.DragEvent)
        }
        currentTarget.addEventListener('dragend', endOutsidePage, { once: true })
      },

    dragEnd,

    /** Null stands for the place outside any folder. */
    dropTargetOf: (folderId: string | null): DropTarget => {
      const accepts = (ids: readonly string[]) =>
        !(folderId && isPendingFolder(folderId)) && idsOutside(folderId, ids).length > 0
      return dropTarget(folderId ?? ROOT, accepts, (ids) => {
        // Asked again with the ids of the drop, since the hover may have accepted without knowing
        // them.
        if (accepts(ids)) void moveAll(idsOutside(folderId, ids), folderId)
      })
    },

    projectDropTargetOf: (collectionId: string): DropTarget => {
      const folderId = folderOf(collectionId)
      const othersIn = (ids: readonly string[]) => {
        // The project itself may be among the checked ones that are dragged onto it, and does not
        // count as something to group or move.
        const others = ids.filter((id) => id !== collectionId)
        return folderId === null ? others : idsOutside(folderId, others)
      }
      return dropTarget(
        projectTarget(collectionId),
        (ids) => othersIn(ids).length > 0,
        (ids) => {
          const others = othersIn(ids)
          if (others.length === 0) return
          // The project dropped on comes first, so dropping b and c on a requests [a, b, c].
          if (folderId === null) onGroupRequested([collectionId, ...others])
          else void moveAll(others, folderId)
        },
      )
    },

    isOver: (folderId: string | null) => hoveredTarget === (folderId ?? ROOT),
    isOverProject: (collectionId: string) => hoveredTarget === projectTarget(collectionId),
  }
}

function projectTarget(collectionId: string): string {
  return `project:${collectionId}`
}

/**
 * When the pointer leaves the window relatedTarget is null, which counts as having left.
 */
function isStillInside({ currentTarget, relatedTarget }: DragEvent): boolean {
  return relatedTarget instanceof Node && currentTarget.contains(relatedTarget)
}
