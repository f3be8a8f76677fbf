import {
  isFramedClip,
  type TextClip,
  type Tick,
  type Transform,
  type VisualClip,
} from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import { evaluateClipPose } from './clip-pose.ts'
import type { Framing, Placement, PlannedClip } from './frame-plan.ts'

/** A field that is worked out when it is first read. */
export function withLazyField<Base extends object, Name extends string, Value>(
  base: Base,
  name: Name,
  compute: () => Value,
): Base & Record<Name, Value> {
  let value: Value | undefined
  const get = (): Value => (value ??= compute())
  Object.defineProperty(base, name, { get, enumerable: true, configurable: true })
  return base as Base & Record<Name, Value>
}

/** The same clip with some of its placements; a text that was not measured yet stays so. */
export function keepingPlacements(
  item: PlannedClip,
  keeps: (placement: Placement) => boolean,
): PlannedClip {
  const copy = Object.defineProperties({}, Object.getOwnPropertyDescriptors(item)) as PlannedClip
  return withLazyField(copy, 'placements', () => item.placements.filter(keeps))
}

/** The box of a text whose transform holds factors of its own size, and its anchor point. */
export function intrinsicBoxOf(
  transform: Transform,
  { anchorX, anchorY }: Extract<TextClip['sizing'], { mode: 'intrinsic' }>,
  content: Size,
): Transform {
  const { x, y, rotation = 0 } = transform
  const width = transform.width * content.width
  const height = transform.height * content.height
  const [offsetX, offsetY] = [(0.5 - anchorX) * width, (0.5 - anchorY) * height]
  const [cosine, sine] = [Math.cos(rotation), Math.sin(rotation)]
  return {
    ...transform,
    x: x + offsetX * cosine - offsetY * sine,
    y: y + offsetX * sine + offsetY * cosine,
    width,
    height,
  }
}

/** While a size is keyframed its sign alone says whether the clip is mirrored. */
export function foldReflections(box: Transform, tracks: VisualClip['animation']): Transform {
  const width = box.reflectX && !tracks?.['transform.width'] ? -box.width : box.width
  const height = box.reflectY && !tracks?.['transform.height'] ? -box.height : box.height
  return {
    ...box,
    width: Math.abs(width),
    height: Math.abs(height),
    reflectX: width < 0,
    reflectY: height < 0,
  }
}

export function placementsOf(clip: VisualClip, elapsed: Tick, content: Tick): Placement[] {
  const views: (Framing & { transform: Transform })[] = isFramedClip(clip)
    ? [clip, ...(clip.layout?.cells ?? [])]
    : [{ transform: clip.transform }]
  return views.map(({ transform, crop, zoom, cornerRadius, stroke }, view) => ({
    owner: view === 0,
    view,
    transform,
    framing: { crop, zoom, cornerRadius, stroke },
    pose: evaluateClipPose({ ...clip, transform }, elapsed, content),
  }))
}
