/*
 * Describes the stored members of the graphic clips: Lottie, frames, gradients, shapes, masks and
 * colour references. Most exports are bare member records to be spread into a clip or style
 * object; `clipMask` and `colorReference` are complete descriptors. Gradient stops and Lottie
 * properties come from neighbouring modules, so their form is changed there.
 */
import {
  boolean,
  each,
  list,
  number,
  numbers,
  object,
  oneOf,
  orNull,
  type Stored,
  type StoredFields,
  text,
} from '../shape.ts'
import { lottieProperty } from './lottie-json.ts'
import { gradientStops } from './text-styles.ts'

export const lottieClipFields = {
  playbackSpeed: number,
  ...each(text, 'dataUrl', 'assetsUrl', 'propertiesUrl', 'srcUrl', 'icon'),
  hasIcons: boolean,
  groups: list(object(each(text, 'id', 'label'))),
  properties: list(lottieProperty),
}

export const frameClipFields = {
  ...each(text, 'mediaUrl', 'shapeType'),
  ...each(number, 'frameWidth', 'frameHeight'),
}

/** Its colours are numbers of the form 0xRRGGBB. */
export const frameStyleFields = {
  ...each(text, 'shapeType', 'mediaUrl'),
  ...each(number, 'shapeColor', 'borderWidth', 'borderColor', 'borderAlpha', 'shapeCornerRadius'),
  ...each(number, 'starPoints', 'starInnerRadius', 'baseCoverScale'),
}
/**
 * Uses `StoredFields` because the source is a bare record; `Stored` would need a finished
 * descriptor.
 */
export type LegacyFrameStyle = StoredFields<typeof frameStyleFields>

export const gradientClipFields = {
  ...each(number, 'angle', 'width', 'height'),
  stops: gradientStops,
}

export const faceSideFields = { side: oneOf('left', 'right') }

const point = numbers('x', 'y')

/**
 * Entries of `points` and `bezierNodes` may be null, so `[null, { x: 1, y: 2 }]` fits and a
 * consumer has to test an entry before reading its coordinates.
 */
export const shapeStyleFields = {
  shape: oneOf('rectangle', 'ellipse', 'triangle', 'circle', 'star', 'polygon', 'bezier'),
  ...each(text, 'fillColor', 'strokeColor'),
  ...each(number, 'strokeWidth', 'strokeAlpha', 'strokeAlignment', 'rectRadius'),
  ...each(number, 'nrPoints', 'innerRadius', 'outerRadius'),
  hasFill: boolean,
  points: list(orNull(point)),
  bezierNodes: list(orNull(object(each(point, 'controlPoint1', 'controlPoint2', 'point')))),
}

/**
 * Wrap modes are words here, unlike the numeric constants of a shader's input texture.
 */
export const clipMask = object({
  ...each(text, 'id', 'clipId'),
  wrapMode: oneOf('none', 'repeat', 'mirror', 'clamp'),
})
export type LegacyClipMask = Stored<typeof clipMask>

export const colorReference = object({
  id: text,
  position: number,
  type: oneOf(
    'text',
    'fill-color',
    'stroke-color',
    'stroke-width',
    'gradient-fill-color',
    'gradient-stroke-color',
    'image',
  ),
})
export type LegacyColorReference = Stored<typeof colorReference>
