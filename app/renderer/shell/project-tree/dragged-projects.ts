const DRAG_TYPE = 'application/x-kavrix-projects'
const POINTER_OFFSET_PX = 16

export function carriesProjects({ types }: DataTransfer): boolean {
  return types.includes(DRAG_TYPE)
}

export function writeDraggedIds(data: DataTransfer, ids: readonly string[]): void {
  data.setData(DRAG_TYPE, JSON.stringify(ids))
  data.effectAllowed = 'move'
}

/** None when another program has put something unreadable under the drag's type. */
export function readDraggedIds(data: DataTransfer): string[] {
  try {
    const ids: unknown = JSON.parse(data.getData(DRAG_TYPE))
    return Array.isArray(ids) && ids.every((id) => typeof id === 'string') ? ids : []
  } catch {
    return []
  }
}

/** The browser copies the picture when the drag begins; its element is needed no longer. */
export function showDragPicture(data: DataTransfer, text: string): void {
  const picture = document.createElement('div')
  picture.className =
    'fixed -top-24 left-0 max-w-64 truncate rounded-large border border-outline bg-surface-variant-2 px-3 py-2 text-body-2 font-medium text-on-surface shadow-medium'
  picture.textContent = text
  document.body.append(picture)
  data.setDragImage(picture, POINTER_OFFSET_PX, POINTER_OFFSET_PX)
  setTimeout(() => picture.remove(), 0)
}
