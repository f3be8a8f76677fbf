/** A description of accepted JSON. Every field of an object is optional. */
export type JsonShape =
  | { kind: 'primitive'; name: 'number' | 'string' | 'boolean' }
  | { kind: 'enum'; values: readonly (string | number | boolean | null)[] }
  | { kind: 'list'; element: JsonShape; length?: number }
  | { kind: 'object'; members: Readonly<Record<string, JsonShape>> }
  | { kind: 'union'; alternatives: readonly JsonShape[] }

type Fields = Record<string, JsonShape>

/**
 * The three primitives are shared by reference throughout the descriptions below, so none of them
 * may be changed in place.
 */
const number: JsonShape = { kind: 'primitive', name: 'number' }
const string: JsonShape = { kind: 'primitive', name: 'string' }
const boolean: JsonShape = { kind: 'primitive', name: 'boolean' }

/**
 * Takes strings only, which is why the enum that permits null is written out in `savedProperty`.
 */
const oneOf = (...values: string[]): JsonShape => ({ kind: 'enum', values })
const list = (element: JsonShape): JsonShape => ({ kind: 'list', element })
const object = (members: Fields): JsonShape => ({ kind: 'object', members })
const union = (...alternatives: JsonShape[]): JsonShape => ({ kind: 'union', alternatives })

/** Fields of one shape, their names divided by blanks. */
const all = (shape: JsonShape, names: string): Fields =>
  Object.fromEntries(names.split(' ').map((name) => [name, shape]))

const numbers = list(number)
/**
 * Unlike `numbers`, which sets no length, this demands exactly two entries, so a point such as
 * `[1]` is reported.
 */
const pair: JsonShape = { kind: 'list', element: number, length: 2 }

/**
 * `i`, `o` and `v` are lists of pairs, so each point in them is checked for its length.
 */
const bezierPath = object({ ...all(list(pair), 'i o v'), c: boolean })

/**
 * The `s` and `e` ends hold either plain numbers or a list of paths, which lets one description
 * serve both numeric and path animation. The `x` and `y` inside `i` and `o` may be one number or a
 * list.
 */
const keyframe = object({
  ...all(number, 't h'),
  ...all(union(numbers, list(bezierPath)), 's e'),
  ...all(object(all(union(number, numbers), 'x y')), 'i o'),
  ...all(numbers, 'ti to'),
  n: union(string, list(string)),
})

/**
 * `k` covers static and keyframed values alike: a number, a list, a path, or a list of keyframes.
 */
const animated = object({
  ...all(number, 'a ix l'),
  k: union(number, numbers, bezierPath, list(keyframe)),
})

/**
 * Differs from `animated` in that `k` may not be a single number or a path, and in that `x`, `y`
 * and `z` may each be animated on their own.
 */
const position = object({
  ...all(number, 'a ix l'),
  ...all(animated, 'x y z'),
  k: union(numbers, list(keyframe)),
  s: boolean,
})

/**
 * Kept as bare fields and not as an object, so that layers, group transforms and text animators
 * can spread it and add members of their own.
 */
const transformFields: Fields = { ...all(animated, 'a s r rx ry rz or o sk sa'), p: position }

/**
 * Describes all shape items by one set of fields, whatever their `ty`, so a field that belongs to
 * another kind of item is not reported. `d` and `r` are unions because each is accepted as a bare
 * number or in a structured form.
 */
const shapeItemFields: Fields = {
  ...all(boolean, '_render _processed hd'),
  ...all(number, 'np cix ix ind bm lc lj ml t sy m mm'),
  ...all(string, 'ty nm mn'),
  ...all(animated, 'c o w ml2 s a sk sa ks e h pt or os ir is so eo'),
  d: union(number, list(object({ n: oneOf('d', 'g', 'o'), nm: string, v: animated }))),
  r: union(number, animated),
  p: position,
  g: object({ p: number, k: animated }),
  tr: object({ ...transformFields, ty: oneOf('tr'), nm: string, ...all(animated, 'so eo') }),
}
const shapeItems = list(object(shapeItemFields))
// Groups contain shape items, so the description has to contain itself. The field can be added
// only once the list exists, and it takes effect because `object` keeps the same record. Code that
// walks this description must be led by a document, or it never ends.
shapeItemFields.it = shapeItems

const textDocument = object({
  ...all(string, 't f'),
  ...all(number, 's j tr lh ls sw ca'),
  ...all(numbers, 'fc sc'),
  ...all(pair, 'ps sz'),
  of: boolean,
})

const textAnimator = object({
  nm: string,
  a: object({ ...transformFields, ...all(animated, 't fc sc sw fh fs fb') }),
  s: object({ ...all(number, 't b r rn sh'), ...all(animated, 's e o a xe ne sm') }),
})

/**
 * `d.k` is the keyframe list from which the layer tree reads texts and their `fc` colours.
 */
const textData = object({
  d: object({ k: list(object({ t: number, s: textDocument })) }),
  m: object({ g: number, a: animated }),
  p: object({ m: number, ...all(animated, 'f l r a p') }),
  a: list(textAnimator),
})

const mask = object({ inv: boolean, ...all(string, 'mode nm'), ...all(animated, 'pt o x') })

/**
 * Used for the layers of the document and for those of its assets, so both accept the same fields.
 */
const layers = list(
  object({
    ...all(boolean, 'completed hd hasMask'),
    ...all(number, 'ct ty ind parent ddd sr st ip op ao bm tt td tp w h sw sh'),
    ...all(string, 'nm ln cl refId sc'),
    ks: object(transformFields),
    tm: animated,
    shapes: shapeItems,
    masksProperties: list(mask),
    t: textData,
  }),
)

const font = object({
  ...all(string, 'fName fFamily fStyle fPath fClass fOrigin fWeight'),
  ...all(number, 'origin ascent'),
})

/**
 * Glyph outlines reuse the recursive shape list, so they may hold nested groups too.
 */
const character = object({
  ...all(string, 'ch style fFamily'),
  ...all(number, 'size w'),
  data: object({ shapes: shapeItems }),
})

/** The share of the Lottie format that imported projects may use. */
export const lottieJsonShape = object({
  ['__complete']: boolean,
  props: object({}),
  ...all(string, 'v nm'),
  ...all(number, 'fr ip op w h ddd'),
  layers,
  assets: list(object({ ...all(string, 'id nm u p'), ...all(number, 'w h e fr'), layers })),
  fonts: object({ list: list(font) }),
  chars: list(character),
  markers: list(object({ ...all(number, 'tm dr'), cm: string })),
  meta: object(all(string, 'g a k d tc')),
})

/**
 * Each result fixes `type` to one name, which ties the form of the value to it: `text` with the
 * value 3 fits no alternative. Null is always allowed as a value.
 */
const savedProperty = (type: string, value: JsonShape): JsonShape =>
  object({
    ...all(string, 'id label path group'),
    type: oneOf(type),
    value: union(value, { kind: 'enum', values: [null] }),
  })

const savedGradient = object({
  ...all(numbers, 'colorStops alphaStops alphaValues'),
  colorValues: list(numbers),
})

/** One editable property as the older editor stored it. */
export const savedLottiePropertyShape = union(
  savedProperty('text', string),
  savedProperty('image', string),
  savedProperty('fill-color', numbers),
  savedProperty('stroke-color', numbers),
  savedProperty('stroke-width', number),
  savedProperty('gradient-fill-color', savedGradient),
  savedProperty('gradient-stroke-color', savedGradient),
)
