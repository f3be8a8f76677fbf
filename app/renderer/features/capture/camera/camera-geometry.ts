/**
 * Works out where a camera picture stands in a frame and how large it is. A place is kept as
 * fractions, so cameraRectOf can turn it into pixels for a frame of any size, and cameraFrameOf
 * turns a moved or resized rectangle back into fractions. The shape's aspect is not part of the
 * stored place and has to be passed in each time. Nothing here keeps state.
 */
export const cameraShapeAspects = {
  landscape: 16 / 9,
  standard: 3 / 2,
  portrait: 9 / 16,
  square: 1,
  circle: 1,
}

export type CameraShape = keyof typeof cameraShapeAspects

/** The centre as fractions of the frame; the longer side as a fraction of the frame's shorter one. */
export type CameraFrame = { x: number; y: number; size: number }

export type CameraRect = { x: number; y: number; width: number; height: number }

export const CAMERA_CORNERS = ['top-left', 'top-right', 'bottom-left', 'bottom-right'] as const

export type CameraCorner = (typeof CAMERA_CORNERS)[number]

// Fractions of the frame's shorter side.
const DEFAULT_SIZE = 0.5
const DEFAULT_MARGIN = 0.04
const SMALLEST_SIZE = 0.05

export function cameraCornerRadius(
  width: number,
  height: number,
  { cameraShape, cameraRadius }: { cameraShape: CameraShape; cameraRadius: number },
): number {
  // A radius of 20 on a box of 540 by 300 gives 60. The circle ignores the radius and takes half
  // the shorter side.
  return (cameraShape === 'circle' ? 0.5 : cameraRadius / 100) * Math.min(width, height)
}

function fitAspect(longerSide: number, aspect: number): { width: number; height: number } {
  return aspect >= 1
    ? { width: longerSide, height: longerSide / aspect }
    : { width: longerSide * aspect, height: longerSide }
}

export function cameraRectOf(
  width: number,
  height: number,
  frame: CameraFrame | null,
  aspect: number,
): CameraRect {
  const shorterSide = Math.min(width, height)
  const box = fitAspect((frame?.size ?? DEFAULT_SIZE) * shorterSide, aspect)
  if (frame) {
    return { ...box, x: frame.x * width - box.width / 2, y: frame.y * height - box.height / 2 }
  }
  const margin = DEFAULT_MARGIN * shorterSide
  return { ...box, x: width - margin - box.width, y: height - margin - box.height }
}

export function cameraFrameOf(rect: CameraRect, width: number, height: number): CameraFrame {
  return {
    x: (rect.x + rect.width / 2) / width,
    y: (rect.y + rect.height / 2) / height,
    size: Math.max(rect.width, rect.height) / Math.min(width, height),
  }
}

/** The corner opposite the dragged one stays. */
export function resizeCameraRect(
  start: CameraRect,
  corner: CameraCorner,
  pointerX: number,
  pointerY: number,
  shorterSide: number,
  aspect: number,
): CameraRect {
  const isLeft = corner.endsWith('left')
  const isTop = corner.startsWith('top')
  const anchorX = isLeft ? start.x + start.width : start.x
  const anchorY = isTop ? start.y + start.height : start.y
  // The pull that asks for the larger box wins, with the vertical one converted to a width. The
  // factor for upright shapes makes the least size hold for the longer side: at 9/16 and a shorter
  // side of 1000, the least width is 28.125 and the least height 50.
  const width = Math.max(
    SMALLEST_SIZE * shorterSide * Math.min(aspect, 1),
    Math.abs(pointerX - anchorX),
    Math.abs(pointerY - anchorY) * aspect,
  )
  const height = width / aspect
  return {
    x: isLeft ? anchorX - width : anchorX,
    y: isTop ? anchorY - height : anchorY,
    width,
    height,
  }
}

/**
 * Trims equally from both ends of the side that is too long, so at most one pair is above zero:
 * 1920 by 1080 cut to a square loses 420 left and right.
 */
export function cropInsetsForAspect(width: number, height: number, aspect: number) {
  const side = Math.max(0, (width - height * aspect) / 2)
  const end = Math.max(0, (height - width / aspect) / 2)
  return { left: side, top: end, right: side, bottom: end }
}
