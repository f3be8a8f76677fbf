/*
 * Describes the accepted Lottie JSON as one tree of shapes, built from the leaves up: paths and
 * keyframes, then animated values, shape items, text, layers and assets, and at last
 * lottieJsonShape. These constants are read while the module loads, so a shape has to stand above
 * those that use it. Member lists are spread into one object, where a name given twice would
 * silently keep only its last shape.
 */
import { boolean, each, list, nesting, number, object, oneOf, pair, text, union } from '../shape.ts'

const bezierPath = object({ ...each(list(pair), 'i', 'o', 'v'), c: boolean })

/**
 * Values at a keyframe are lists even for a single number, or lists of paths; only x and y within
 * i and o may be a bare number.
 */
const keyframe = object({
  ...each(number, 't', 'h'),
  ...each(union(list(number), list(bezierPath)), 's', 'e'),
  ...each(object(each(union(number, list(number)), 'x', 'y')), 'i', 'o'),
  ...each(list(number), 'ti', 'to'),
  n: union(text, list(text)),
})

/**
 * The same member holds a fixed or a moving value: k may be 50, or a list of keyframes such as one
 * with t 0 and s [50].
 */
const animated = object({
  ...each(number, 'a', 'ix', 'l'),
  k: union(number, list(number), bezierPath, list(keyframe)),
})

/**
 * Differs from animated in that k takes no bare number, and that x, y and z may be animated on
 * their own.
 */
const position = object({
  ...each(number, 'a', 'ix', 'l'),
  k: union(list(number), list(keyframe)),
  s: boolean,
  ...each(animated, 'x', 'y', 'z'),
})

/**
 * Shared by layers, text animators and the tr member of shape items, so a change here reaches all
 * three.
 */
const transformFields = {
  p: position,
  ...each(animated, 'a', 's', 'r', 'rx', 'ry', 'rz', 'or', 'o', 'sk', 'sa'),
}

/**
 * One flat shape serves all kinds of item, whatever ty says, which is why d and r accept two
 * forms. A constant cannot refer to itself while it is being built, so the member that holds
 * further items is passed to nesting by name.
 */
const shapeItem = nesting('it', {
  ...each(boolean, '_render', '_processed', 'hd'),
  ...each(text, 'ty', 'nm', 'mn'),
  ...each(number, 'np', 'cix', 'ix', 'ind', 'bm', 'lc', 'lj', 'ml', 't', 'sy', 'm', 'mm'),
  ...each(animated, 'c', 'o', 'w', 'ml2', 's', 'a', 'sk', 'sa', 'ks', 'e', 'h'),
  ...each(animated, 'pt', 'or', 'os', 'ir', 'is', 'so', 'eo'),
  d: union(number, list(object({ n: oneOf('d', 'g', 'o'), nm: text, v: animated }))),
  r: union(number, animated),
  p: position,
  g: object({ p: number, k: animated }),
  tr: object({ ...transformFields, ty: oneOf('tr'), nm: text, so: animated, eo: animated }),
})

const textDocument = object({
  ...each(text, 't', 'f'),
  ...each(number, 's', 'j', 'tr', 'lh', 'ls', 'sw', 'ca'),
  ...each(list(number), 'fc', 'sc'),
  of: boolean,
  ...each(pair, 'ps', 'sz'),
})

const textAnimator = object({
  nm: text,
  a: object({ ...transformFields, ...each(animated, 't', 'fc', 'sc', 'sw', 'fh', 'fs', 'fb') }),
  s: object({
    ...each(number, 't', 'b', 'r', 'rn', 'sh'),
    ...each(animated, 's', 'e', 'o', 'a', 'xe', 'ne', 'sm'),
  }),
})

const layer = object({
  ...each(boolean, 'completed', 'hd', 'hasMask'),
  ...each(text, 'nm', 'ln', 'cl', 'refId', 'sc'),
  ...each(number, 'ct', 'ty', 'ind', 'parent', 'ddd', 'sr', 'st', 'ip', 'op', 'ao', 'bm'),
  ...each(number, 'tt', 'td', 'tp', 'w', 'h', 'sw', 'sh'),
  ks: object(transformFields),
  tm: animated,
  shapes: list(shapeItem),
  masksProperties: list(
    object({ inv: boolean, mode: text, nm: text, ...each(animated, 'pt', 'o', 'x') }),
  ),
  t: object({
    d: object({ k: list(object({ t: number, s: textDocument })) }),
    m: object({ g: number, a: animated }),
    p: object({ m: number, ...each(animated, 'f', 'l', 'r', 'a', 'p') }),
    a: list(textAnimator),
  }),
})

/**
 * Layers within an asset follow the same shape as those at the top of the document.
 */
const asset = object({
  ...each(text, 'id', 'nm', 'u', 'p'),
  ...each(number, 'w', 'h', 'e', 'fr'),
  layers: list(layer),
})

const font = object({
  ...each(text, 'fName', 'fFamily', 'fStyle', 'fPath', 'fClass', 'fOrigin', 'fWeight'),
  ...each(number, 'origin', 'ascent'),
})

const glyph = object({
  ...each(text, 'ch', 'style', 'fFamily'),
  ...each(number, 'size', 'w'),
  data: object({ shapes: list(shapeItem) }),
})

/** The subset of the Lottie format that the import accepts; expressions are not part of it. */
export const lottieJsonShape = object({
  __complete: boolean,
  props: object({}),
  ...each(text, 'v', 'nm'),
  ...each(number, 'fr', 'ip', 'op', 'w', 'h', 'ddd'),
  layers: list(layer),
  assets: list(asset),
  fonts: object({ list: list(font) }),
  chars: list(glyph),
  markers: list(object({ tm: number, cm: text, dr: number })),
  meta: object(each(text, 'g', 'a', 'k', 'd', 'tc')),
})
