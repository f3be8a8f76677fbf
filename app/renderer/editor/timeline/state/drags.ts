import type { DragEvent } from 'react'

export const effectPresetDragType = 'application/x-kavrix-effect-preset'
export const transitionPresetDragType = 'application/x-kavrix-transition-preset'

export function claimDrag(event: DragEvent): void {
  event.preventDefault()
  event.stopPropagation()
  event.dataTransfer.dropEffect = 'copy'
}

/** False when the pointer only moved onto a child. */
export function hasLeft({ currentTarget, relatedTarget }: DragEvent): boolean {
  return !(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))
}
