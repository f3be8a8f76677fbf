import type { CSSProperties } from 'react'

import type { Point, RotatedBox } from './rotated-box.ts'

export type ClientPoint = { clientX: number; clientY: number }

/** The element covers the canvas, so its rectangle already holds the page's pan and zoom. */
export function projectPointOf(pointer: ClientPoint, cover: Element, scale: number): Point {
  const { left, top } = cover.getBoundingClientRect()
  return { x: (pointer.clientX - left) / scale, y: (pointer.clientY - top) / scale }
}

/** Lays an absolutely positioned element over a box. */
export function boxStyleOf({ x, y, width, height, rotation }: RotatedBox, scale: number) {
  return {
    left: (x - width / 2) * scale,
    top: (y - height / 2) * scale,
    width: width * scale,
    height: height * scale,
    rotate: `${rotation}rad`,
  } satisfies CSSProperties
}
