/**
 * Works out where the camera and the shared screen go in the composed picture, and how a source of
 * another shape is fitted into its box. The layout gives the boxes in output pixels. fitContain
 * then returns a place in the output, while fitCover returns a piece of the source. Sources need a
 * width and height above zero.
 */
export type ProposalLayout = 'camera' | 'split' | 'bubble'

export type Box = { x: number; y: number; width: number; height: number }

export type LayoutBoxes = { screen?: Box; camera: Box; shape: 'rect' | 'circle' }

const BUBBLE_WIDTH_SHARE = 0.42
const BUBBLE_MARGIN_SHARE = 0.06

export function proposalLayoutRects(
  layout: ProposalLayout,
  width: number,
  height: number,
  hasScreen: boolean,
): LayoutBoxes {
  const whole = { x: 0, y: 0, width, height }
  if (!hasScreen || layout === 'camera') return { camera: whole, shape: 'rect' }
  if (layout === 'split') {
    const half = { ...whole, height: height / 2 }
    return { screen: half, camera: { ...half, y: height / 2 }, shape: 'rect' }
  }
  // In a picture of 720 by 1280 the bubble is 302.4 wide and starts at x 208.8 and y 900.8, which
  // leaves 76.8 below it.
  const side = width * BUBBLE_WIDTH_SHARE
  const y = height - side - height * BUBBLE_MARGIN_SHARE
  const camera = { x: (width - side) / 2, y, width: side, height: side }
  return { screen: whole, camera, shape: 'circle' }
}

const centredIn = (box: Box, width: number, height: number): Box => ({
  x: box.x + (box.width - width) / 2,
  y: box.y + (box.height - height) / 2,
  width,
  height,
})

/** Where the whole source lands inside the box. */
export function fitContain(width: number, height: number, box: Box): Box {
  // A 1920 by 1080 screen in a 720 by 640 box scales by 0.375 to 720 by 405, with 117.5 free above
  // and below.
  const scale = Math.min(box.width / width, box.height / height)
  return centredIn(box, width * scale, height * scale)
}

/** The part of the source that fills the box. */
export function fitCover(width: number, height: number, box: Box): Box {
  // A 1280 by 720 camera filling 720 by 640 scales by 0.889, so an 810 by 720 piece from x 235 is
  // used.
  const scale = Math.max(box.width / width, box.height / height)
  return centredIn({ x: 0, y: 0, width, height }, box.width / scale, box.height / scale)
}
