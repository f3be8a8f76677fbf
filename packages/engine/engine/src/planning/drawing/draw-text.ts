/*
 * Places rendered text on the frame, both for text clips and for captions. In either case the
 * raster is larger than the text's own box, so its centre is moved by the distance between the two
 * centres, scaled and then turned along with the text. Text clips return their raster for the clip
 * steps to draw, while captions are drawn straight to the target.
 */
import type { CentreBox, CornerBox, Tick } from '@kavrix/editor-document'

import { type CompositorTexture, drawQuad } from '../../compositor/index.ts'
import { renderCaptionFrame } from '../../text/captions/index.ts'
import { renderTextClip } from '../../text/clips/index.ts'
import { type PlannedCaption, type PlannedClip, textLayoutInput } from '../plans/index.ts'
import type { TextSource } from '../sources/index.ts'
import { type FrameDrawing, offsetPoint, type Point, type Surface } from './surface.ts'

/**
 * From a box at 0 that is 100 wide to one at -10 that is 140 wide, the centre moves from 50 to 60:
 * a shift of 10.
 */
const centreShiftOf = (from: CornerBox, to: CornerBox): Point => ({
  x: to.x + to.width / 2 - from.x - from.width / 2,
  y: to.y + to.height / 2 - from.y - from.height / 2,
})

/** The raster holds shadows and glows too, so it lies off centre where those are uneven. */
export function placeTextRaster(
  { compositor, textScale }: FrameDrawing,
  { clip, contentTicks, elapsedTicks, palette, textures }: PlannedClip,
  { layout }: TextSource,
): { handle: CompositorTexture; box: CentreBox } {
  if (clip?.kind !== 'text') throw new Error('Text raster requires a text clip')
  const input = textLayoutInput(clip, contentTicks, elapsedTicks, palette, textures)
  const raster = renderTextClip(compositor, input, layout, textScale)
  const { handle, renderedBounds } = raster
  const { transform } = clip
  const isIntrinsic = clip.sizing.mode === 'intrinsic'
  const placed = isIntrinsic ? raster.contentBounds : raster.layoutBounds
  // Intrinsic text is stretched to its transform: content 200 wide in a transform of 300 gets 1.5.
  // An empty side gets 1 instead of a division by zero, and other sizing modes are not stretched.
  const factorOf = (side: 'width' | 'height'): number =>
    isIntrinsic ? placed[side] && transform[side] / placed[side] : 1
  const [scaleX, scaleY] = [factorOf('width'), factorOf('height')]
  const shift = centreShiftOf(placed, renderedBounds)
  // A mirrored raster has its uneven side on the other side.
  const dx = shift.x * (transform.reflectX ? -scaleX : scaleX)
  const dy = shift.y * (transform.reflectY ? -scaleY : scaleY)
  const box = {
    ...offsetPoint(transform, transform.rotation ?? 0, dx, dy),
    width: renderedBounds.width * scaleX,
    height: renderedBounds.height * scaleY,
  }
  return { handle, box }
}

export function drawCaption(
  { compositor, sources, display, textScale }: FrameDrawing,
  { target, units }: Surface,
  planned: PlannedCaption,
  timeTicks: Tick,
): void {
  const { clip, caption, contentTicks, captionStart, speed, palette, textures } = planned
  if (!sources.has(planned.source.key))
    throw new Error(`Missing caption source for item ${clip.id}`)
  const frame = renderCaptionFrame(
    compositor,
    caption,
    contentTicks,
    timeTicks - captionStart,
    captionStart,
    speed,
    display.width,
    palette,
    textures,
    textScale,
  )
  // There may be nothing to show of a caption at this time.
  if (!frame) return
  const { layoutBounds, renderedBounds, placementOffset, opacity } = frame
  const { x, y, scaleX = 1, scaleY = 1, rotation = 0 } = frame.placement
  const shift = centreShiftOf(layoutBounds, renderedBounds)
  // The animation's offset is scaled and rotated with the caption; the placement itself is a
  // fraction of the display, so 0.5 of 1920 is 960.
  const dx = (shift.x + placementOffset.x) * scaleX
  const dy = (shift.y + placementOffset.y) * scaleY
  drawQuad(compositor, frame.handle, {
    ...offsetPoint({ x: x * display.width, y: y * display.height }, rotation, dx, dy),
    width: renderedBounds.width * scaleX,
    height: renderedBounds.height * scaleY,
    rotation,
    opacity,
    target,
    units,
    flipY: true,
  })
}
