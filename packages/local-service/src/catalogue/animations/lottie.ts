/**
 * Builds Lottie animations as plain objects ready for JSON. The shape helpers return items for a
 * shape layer, the layer helpers join content to a transform, and `animationOf` stacks, numbers
 * and times the layers. In a motion, a bare value stays constant while a record by frame becomes
 * keyframes. A layer may also carry `font` and `words` on its way: `animationOf` collects them
 * into the font list and nested compositions, then drops both from the layer it writes.
 */
export type Pair = [number, number]

type Value = number | Pair
/** A constant, or values by frame. */
type Track<Each extends Value> = Each | Record<number, Each>

/**
 * Whatever is left out gets a neutral value in `transformOf`, and one ease serves all the
 * keyframed tracks of a layer.
 */
export type Motion = {
  at?: Track<Pair>
  anchor?: Pair
  /** In percent. */
  scale?: Track<Pair>
  opacity?: Track<number>
  turn?: Track<number>
  ease?: keyof typeof EASES
}

export type Layer = { nm: string; ty: number; font?: Font; words?: object } & Record<
  string,
  unknown
>

type Font = { family: string; weight: number }
export type Lettering = Font & {
  size: number
  colour: string
  tracking?: number
  isLeft?: boolean
  /** How far longer words may reach to the left and to the right of the layer's position. */
  room?: Pair
}

export const FRAMES_PER_SECOND = 30

/**
 * `o` is the curve's handle on leaving a keyframe and `i` the one on reaching the next. The
 * handles of `steady` lie on the diagonal, which gives constant speed.
 */
const EASES = {
  settle: { o: { x: 0.2, y: 0.7 }, i: { x: 0.3, y: 1 } },
  sway: { o: { x: 0.42, y: 0 }, i: { x: 0.58, y: 1 } },
  steady: { o: { x: 0.3, y: 0.3 }, i: { x: 0.7, y: 0.7 } },
}

const still = (k: unknown) => ({ a: 0, k })

/**
 * An array counts as a constant pair, so only a plain object is read as keyframes. Whole-number
 * keys are enumerated in rising order however they were written, which keeps the frames sorted: {
 * 0: 0, 16: 100 } gives t 0 with s [0], then t 16 with s [100].
 */
function trackOf(track: Track<Value>, ease: keyof typeof EASES) {
  if (typeof track === 'number' || Array.isArray(track)) return still(track)
  const keys = Object.entries(track).map(([t, value]) => ({ t: Number(t), s: [value].flat() }))
  return { a: 1, k: keys.map((key) => ({ ...key, ...EASES[ease] })) }
}

function transformOf(motion: Motion) {
  const { at = [0, 0], anchor = [0, 0], scale = [100, 100], opacity = 100, turn = 0 } = motion
  const ease = motion.ease ?? 'settle'
  return {
    p: trackOf(at, ease),
    a: still(anchor),
    s: trackOf(scale, ease),
    o: trackOf(opacity, ease),
    r: trackOf(turn, ease),
  }
}

/**
 * Expects # and six hex digits: #ff9f1c gives 255, 159 and 28 over 255, about [1, 0.62, 0.11]. A
 * three-digit colour would end in NaN.
 */
const channelsOf = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16) / 255)

export const box = (size: Pair, radius = 0, middle: Pair = [0, 0]) => ({
  ty: 'rc',
  nm: 'Box',
  d: 1,
  p: still(middle),
  s: still(size),
  r: still(radius),
})

export const disc = (width: number, middle: Pair = [0, 0]) => ({
  ty: 'el',
  nm: 'Disc',
  d: 1,
  p: still(middle),
  s: still([width, width]),
})

/**
 * Zero tangents keep the edges straight, and the outline closes itself, so the first corner need
 * not be repeated.
 */
export function polygon(v: Pair[]) {
  const straight = v.map(() => [0, 0])
  return { ty: 'sh', nm: 'Outline', ks: still({ c: true, v, i: straight, o: straight }) }
}

/**
 * Paints the shapes listed before it in the same layer, so it has to follow them.
 */
export const fill = (hex: string) => ({
  ty: 'fl',
  nm: 'Fill',
  c: still([...channelsOf(hex), 1]),
  o: still(100),
  r: 1,
})

export const stroke = (hex: string, width: number) => ({
  ty: 'st',
  nm: 'Stroke',
  c: still([...channelsOf(hex), 1]),
  o: still(100),
  w: still(width),
  lc: 2,
  lj: 2,
})

/** A colour that fades from the middle to nothing at the radius. */
export function haze(hex: string, radius: number) {
  const stops = [0, 0.25, 0.5, 0.75, 1]
  const colours = stops.flatMap((offset) => [offset, ...channelsOf(hex)])
  // Half a cosine wave gives alphas of 1, 0.85, 0.5, 0.15 and 0, without a visible rim. They
  // follow the colour stops in one flat array, where `p` tells the player how many colour stops to
  // read first.
  const alphas = stops.flatMap((offset) => [offset, (1 + Math.cos(offset * Math.PI)) / 2])
  const g = { p: stops.length, k: still([...colours, ...alphas]) }
  const geometry = { s: still([0, 0]), e: still([radius, 0]), h: still(0), a: still(0) }
  return { ty: 'gf', nm: 'Haze', t: 2, r: 1, o: still(100), g, ...geometry }
}

export function shapeLayer(nm: string, shapes: object[], motion: Motion): Layer {
  return { nm, ty: 4, shapes, ks: transformOf(motion) }
}

/** The layer's position is on the baseline. */
export function textLayer(nm: string, text: string, look: Lettering, motion: Motion): Layer {
  const { family, weight, size, colour, tracking = 0, isLeft, room } = look
  const font = { family, weight }
  const s = { t: text, f: nameOf(font), s: size, j: isLeft ? 0 : 2, tr: tracking, ls: 0 }
  const d = { k: [{ t: 0, s: { ...s, lh: size * 1.15, fc: channelsOf(colour) } }] }
  const t = { d, p: {}, m: { g: 1, a: still([0, 0]) }, a: [] }
  if (!room) return { nm, ty: 5, font, t, ks: transformOf(motion) }
  // The player keeps new words inside the composition that holds them.
  const at: Pair = [room[0], size * 1.2]
  const words = { nm, ty: 5, t, ks: transformOf({ at }) }
  // The anchor is the text's own position inside the nested composition, so the baseline still
  // lands on `motion.at`. With room [270, 270] and size 60 the composition is 540 by 102 and the
  // anchor [270, 72].
  const ks = transformOf({ ...motion, anchor: at })
  return { nm, ty: 0, refId: nm, w: room[0] + room[1], h: size * 1.7, font, words, ks }
}

/** Shows the asset of the same name. */
export function assetLayer(id: string, side: number, motion: Motion): Layer {
  // Anchored in its middle, so that it scales from there and `at` means its centre.
  const ks = transformOf({ ...motion, anchor: [side / 2, side / 2] })
  return { nm: id, ty: 0, refId: id, w: side, h: side, ks }
}

const nameOf = ({ family, weight }: Font) => `${family.replaceAll(' ', '')}-${weight}`

/** Layers are given from the bottom. Texts lie on top, in the order in which they are edited. */
export function animationOf([w, h]: Pair, frames: number, layers: Layer[], assets: object[] = []) {
  // Keyed by name, so a font that several layers share is listed once.
  const fonts = new Map(layers.flatMap(({ font }) => (font ? [[nameOf(font), font]] : [])))
  const list = [...fonts].map(([fName, { family, weight }]) => ({
    fName,
    fFamily: family,
    fWeight: String(weight),
    fStyle: 'Regular',
    ascent: 72,
  }))
  const stacked = [
    ...layers.filter(({ font }) => font),
    ...layers.filter(({ font }) => !font).toReversed(),
  ]
  const span = { ip: 0, op: frames }
  const timing = { st: 0, sr: 1, ...span }
  // The layer finds its nested composition by its own name, so texts with room need different
  // names within one animation.
  const texts = layers.flatMap(({ nm, words }) =>
    words ? [{ id: nm, layers: [{ ...words, ind: 1, ...timing }] }] : [],
  )
  return {
    v: '5.7.0',
    fr: FRAMES_PER_SECOND,
    ...span,
    w,
    h,
    assets: [...assets, ...texts],
    ...(list.length > 0 && { fonts: { list } }),
    layers: stacked.map(({ font: _font, words: _words, ...layer }, index) => ({
      ...layer,
      ind: index + 1,
      ...timing,
    })),
  }
}
