/*
 * Works out how a medium inside a shaped frame looks as an ordinary clip with a crop, a mask,
 * rounded corners and a border. The medium is scaled to cover the frame, and what hangs over
 * becomes equal margins on opposite sides. The result depends only on the saved clip and the given
 * source size. Sides that are not positive make it throw, which measureFrameMedia turns into a
 * finding for that clip.
 */
import { ClipMask, type ClipStroke, type CornerRadii, type Crop } from '@kavrix/editor-document'
import { placeholderImageUrl } from '@kavrix/engine/catalogue'

import { isFilledText, numberOr, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'

/** A medium inside a shape, as the fields of an ordinary clip. */
export type FrameClipShape = {
  kind: 'video' | 'gif' | 'image'
  mediaUrl: string
  width: number
  height: number
  crop: Crop
  mask?: ClipMask
  cornerRadius?: CornerRadii
  stroke?: ClipStroke
}

const DEFAULT_SIDE = 300
/** The older editor drew a plain rectangle lower than its frame. */
const RECTANGLE_HEIGHT_SHARE = 0.6
const GLYPH_SHAPE = /^(?:letter|number)_/

export function convertFrameClip(
  clip: SavedRecord,
  sourceWidth: number,
  sourceHeight: number,
): FrameClipShape {
  // The default stands in only for a side that is missing or null; a saved 0 stays 0 and is
  // refused below.
  const width = numberOr(clip.frameWidth ?? DEFAULT_SIDE, 0)
  const frameHeight = numberOr(clip.frameHeight ?? DEFAULT_SIDE, 0)
  if ([width, frameHeight, sourceWidth, sourceHeight].some((side) => numberOr(side, 0) <= 0)) {
    throw new Error('Invalid frame/source dimensions')
  }
  const style = recordOrEmpty(clip.style)
  // A field on the clip itself goes before the same field in its style, here and for the URL.
  const shape = String(clip.shapeType ?? style.shapeType ?? 'circle')
  const savedUrl = clip.mediaUrl ?? style.mediaUrl
  const mediaUrl = isFilledText(savedUrl) ? savedUrl : placeholderImageUrl()
  const height = shape === 'rectangle' ? RECTANGLE_HEIGHT_SHARE * frameHeight : frameHeight

  // The scale uses the full frame height even for a rectangle, which only shows a shorter window
  // of the same picture. A 1920 by 1080 source in a 300 by 300 frame has a window 1080 wide, so
  // 0.21875 is cut from the left and the right and nothing from the top. As a rectangle 180 high
  // its window is 648 high, which also cuts 0.2 from the top and the bottom.
  const coverScale = Math.max(width / sourceWidth, frameHeight / sourceHeight)
  const across = marginOf(sourceWidth, width / coverScale)
  const down = marginOf(sourceHeight, height / coverScale)
  const mask = maskOf(shape, style, width / frameHeight)
  // The radius is a share of the shorter side, at most 1: the default of 16 on a side of 300 gives
  // about 0.053.
  const radius =
    shape === 'roundedRectangle'
      ? Math.min(1, numberOr(style.shapeCornerRadius, 16) / Math.min(width, frameHeight))
      : 0
  // A glyph gets no border. A plain rectangle has no mask at all and still keeps its border.
  const stroke = mask?.shape === 'glyph' ? undefined : borderOf(style)
  return {
    kind: mediaKindOf(mediaUrl),
    mediaUrl,
    width,
    height,
    crop: { left: across, top: down, right: across, bottom: down },
    ...(mask && { mask }),
    ...(radius !== 0 && { cornerRadius: [radius, radius, radius, radius] }),
    ...(stroke && { stroke }),
  }
}

/** On the side that fills the frame, rounding may leave the window a hair wider than the source. */
function marginOf(source: number, window: number): number {
  return Math.max(0, (source - window) / (2 * source))
}

function mediaKindOf(url: string): FrameClipShape['kind'] {
  // The query and the fragment go first, so that a name such as clip.MP4?size=2 is still known as
  // a video. An address without a known ending counts as an image.
  const path = url.replace(/[?#].*/s, '').toLowerCase()
  if (/\.(?:mp4|mov|avi|mkv|webm)$/.test(path)) return 'video'
  return path.endsWith('.gif') ? 'gif' : 'image'
}

function maskOf(shape: string, style: SavedRecord, aspectRatio: number): ClipMask | undefined {
  if (shape === 'rectangle' || shape === 'roundedRectangle') return undefined
  if (GLYPH_SHAPE.test(shape)) {
    // The prefix is cut off and the rest is the character: letter_A gives A.
    return ClipMask.parse({ shape: 'glyph', char: shape.replace(GLYPH_SHAPE, ''), aspectRatio })
  }
  const star = { points: style.starPoints ?? 5, innerRadius: style.starInnerRadius ?? 0.5 }
  // The star fields are added for a star alone; other shape names go to the parser as they were
  // saved.
  return ClipMask.parse({ shape, ...(shape === 'star' && star), aspectRatio })
}

function borderOf(style: SavedRecord): ClipStroke | undefined {
  const width = numberOr(style.borderWidth, 0)
  if (width <= 0) return undefined
  const colour = numberOr(style.borderColor, 0)
  const alpha = Math.min(1, Math.max(0, numberOr(style.borderAlpha, 1)))
  // The colour is one number with red in the highest of three bytes: 0xff8000 gives 255, 128 and
  // 0, written as #ff8000, or as rgba(255, 128, 0, 0.5) at half alpha.
  const channels = [16, 8, 0].map((shift) => (colour >> shift) & 255)
  const paint =
    alpha === 1
      ? `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
      : `rgba(${channels.join(', ')}, ${alpha})`
  return { width, paint, style: 'solid' }
}
