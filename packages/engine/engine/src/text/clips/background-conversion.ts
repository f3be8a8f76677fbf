/*
 * Converts the document's text backgrounds into the layers that the background renderer draws.
 * `backgroundLayersOf` goes through them in order, has the look translated according to its kind,
 * and joins the result with the shared box geometry and the current pose. Colours are resolved
 * against the palette on the way, while pictures are registered as a side effect, so a layer
 * carries only a key. Looks of kind `box` yield no layer; the style conversion turns them into
 * plain background options.
 */
import {
  type Color,
  isSolidColor,
  type Paint,
  type PaletteSlots,
  type TextBackground,
} from '@kavrix/editor-document'

import {
  type BackgroundGradient,
  type BackgroundLayer,
  registerBackgroundPicture,
} from '../backgrounds/index.ts'
import type { BackgroundPoses } from './background-poses.ts'
import type { TextTextures } from './text-clip-request.ts'
import { resolveTextColor } from './text-colour.ts'

type DrawnLook = Exclude<TextBackground['look'], { kind: 'box' }>
type LookSources = { palette: PaletteSlots; poses?: BackgroundPoses; textures?: TextTextures }

export function backgroundLayersOf(
  backgrounds: readonly TextBackground[],
  sources: LookSources,
): BackgroundLayer[] {
  const layers: BackgroundLayer[] = []
  for (const background of backgrounds) {
    // The fallback id counts the layers made so far, not the place in the list: after a skipped
    // box, the first unnamed shape is still `background-0`.
    const { id = `background-${layers.length}`, around, look } = background
    if (look.kind === 'box') continue
    const { padding, offset, rotation, crop } = look
    // Poses are found by object identity, so the map must have been filled from these same
    // background objects.
    const state = sources.poses?.get(background)
    // `box` is taken out of the fields so that it can be merged with the shared geometry below
    // instead of replacing it.
    const { box, ...fields } = lookFieldsOf(look, sources)
    layers.push({
      id,
      ...fields,
      box: { target: around, padding, offset, rotation, crop, ...box },
      ...(state && { animation: { state } }),
    })
  }
  return layers
}

function lookFieldsOf(
  look: DrawnLook,
  { palette, textures }: LookSources,
): Omit<BackgroundLayer, 'id'> {
  const resolved = <Part extends { color: Color }>(part: Part) => ({
    ...part,
    color: resolveTextColor(part.color, palette),
  })
  const stroke = 'stroke' in look && look.stroke ? resolved(look.stroke) : undefined
  switch (look.kind) {
    case 'shape':
      return {
        kind: 'shape',
        box: { shape: look.shape, radius: look.radius },
        fill: {
          ...paintOf(look.fill, palette),
          opacity: look.opacity,
          ...textureOf(look, textures),
        },
        stroke,
        glow: look.glow && resolved(look.glow),
        shadows: look.shadows?.map(resolved),
        seed: look.seed,
      }
    case 'glow':
      return { kind: 'radial-glow', glow: resolved(look.glow) }
    case 'marker': {
      const { thickness, wobble, tilt, passes, gaps, seed } = look
      return {
        kind: 'marker',
        fill: { ...paintOf(look.fill, palette), opacity: look.opacity },
        marker: { thickness, wobble, tilt, passes, gaps },
        shadows: look.shadows?.map(resolved),
        seed,
      }
    }
    case 'sketch': {
      const { loops, wobble, drift, tilt, front, seed } = look
      return { kind: 'sketch', stroke, sketch: { loops, wobble, drift, tilt, front }, seed }
    }
    case 'frame': {
      const { corners, sides, arm, opacity, radius } = look
      // Without an opacity the frame gets no fill record at all, rather than one with an empty
      // field.
      const fill = opacity === undefined ? undefined : { opacity }
      return { kind: 'frame', box: { radius }, stroke, fill, frame: { corners, sides, arm } }
    }
  }
}

function textureOf({ texture }: Extract<DrawnLook, { kind: 'shape' }>, textures?: TextTextures) {
  if (!texture) return undefined
  const picture = textures?.get(texture.assetId)
  // The picture has to be registered under the key that the layer then names. If the asset is not
  // in the map, the key stays undefined while scale, fit and slice are still passed on.
  if (picture) registerBackgroundPicture(picture.key, picture.image)
  const { scale: textureScale, fit: textureFit, slice } = texture
  return { textureUrl: picture?.key, textureScale, textureFit, slice }
}

export function paintOf(
  paint: Paint | undefined,
  palette: PaletteSlots,
): { color?: string; gradient?: BackgroundGradient } {
  if (paint === undefined) return {}
  if (isSolidColor(paint)) return { color: resolveTextColor(paint, palette) }
  const stops = paint.stops.map(({ offset, color }) => ({
    offset,
    color: resolveTextColor(color, palette),
  }))
  // A radial gradient has no angle of its own and gets 0; only it carries a focus.
  const direction =
    paint.gradient === 'linear' ? { angle: paint.angle } : { angle: 0, focus: paint.focus }
  return {
    gradient: { shape: paint.gradient, ...direction, opacityStops: paint.opacityStops, stops },
  }
}
