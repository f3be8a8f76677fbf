/*
 * Applies keyframes to clips and groups at a given time and returns copies that hold plain values.
 * One sampler serves all properties: it interpolates the track of a name if there is one and
 * otherwise hands back the stored value. Items without animation are returned as the same object,
 * so callers must not change the result.
 */
import {
  type FramedClip,
  type GroupItem,
  interpolateKeyframes,
  isFramedClip,
  type KeyframeTrack,
  type Tick,
  type VisualClip,
} from '@kavrix/editor-document'

type Tracks<Name extends string> = Partial<Record<Name, KeyframeTrack>>

const samplerOf =
  <Name extends string>(tracks: Tracks<Name>, ticks: Tick) =>
  (name: Name, stored: number): number => {
    const track = tracks[name]
    return track ? interpolateKeyframes(track, ticks) : stored
  }

function keyframedFraming(clip: FramedClip, ticks: Tick): Partial<FramedClip> {
  const { animation = {}, crop, zoom, cornerRadius } = clip
  const at = samplerOf(animation, ticks)
  const isAnimated = (prefix: string): boolean =>
    Object.entries(animation).some(([name, track]) => track && name.startsWith(prefix))
  // Only the properties with a track are set here. An absent key lets the stored value of the clip
  // survive when the caller spreads this over it.
  const framing: Pick<FramedClip, 'crop' | 'zoom' | 'cornerRadius'> = {}
  if (isAnimated('cornerRadius.')) {
    // One animated corner is enough to write all four. With only the top left keyframed to 8 and
    // no stored radius, the result is [8, 0, 0, 0].
    const [tl, tr, br, bl] = cornerRadius ?? [0, 0, 0, 0]
    framing.cornerRadius = [
      at('cornerRadius.tl', tl),
      at('cornerRadius.tr', tr),
      at('cornerRadius.br', br),
      at('cornerRadius.bl', bl),
    ]
  }
  if (isAnimated('zoom.')) {
    framing.zoom = {
      factor: at('zoom.factor', zoom?.factor ?? 1),
      centerX: at('zoom.centerX', zoom?.centerX ?? 0.5),
      centerY: at('zoom.centerY', zoom?.centerY ?? 0.5),
    }
  }
  if (isAnimated('crop.')) {
    framing.crop = {
      left: at('crop.left', crop?.left ?? 0),
      top: at('crop.top', crop?.top ?? 0),
      right: at('crop.right', crop?.right ?? 0),
      bottom: at('crop.bottom', crop?.bottom ?? 0),
    }
  }
  return framing
}

/** A keyframed width or height may come out negative, which mirrors the clip. */
export function keyframedClip<Clip extends VisualClip>(clip: Clip, contentTicks: Tick): Clip {
  if (!clip.animation) return clip
  const at = samplerOf(clip.animation, contentTicks)
  const { transform } = clip
  // The order matters: the keyframed framing has to come after the clip's own fields to replace
  // them.
  return {
    ...clip,
    ...(isFramedClip(clip) && keyframedFraming(clip, contentTicks)),
    transform: {
      ...transform,
      x: at('transform.x', transform.x),
      y: at('transform.y', transform.y),
      width: at('transform.width', transform.width),
      height: at('transform.height', transform.height),
      rotation: at('transform.rotation', transform.rotation ?? 0),
    },
    opacity: at('opacity', clip.opacity ?? 1),
  }
}

export function keyframedGroup(group: GroupItem, groupTicks: Tick): GroupItem {
  if (!group.animation) return group
  const at = samplerOf(group.animation, groupTicks)
  const { x, y, rotation = 0, scale = 1 } = group.transform
  // The transform is rebuilt from these four fields alone, whereas that of a clip is spread and
  // keeps its others.
  return {
    ...group,
    transform: {
      x: at('transform.x', x),
      y: at('transform.y', y),
      rotation: at('transform.rotation', rotation),
      scale: at('transform.scale', scale),
    },
    opacity: at('opacity', group.opacity ?? 1),
  }
}
