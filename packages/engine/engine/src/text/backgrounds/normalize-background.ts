/*
 * Turns untyped values into background layers and gradients that hold just the fields that could
 * be read. Each reader takes one record and returns undefined where a required field is missing,
 * and recordOf and recordsOf apply these readers while they drop whatever is no record. The small
 * readers at the end each settle one kind of value, either by dropping a bad one or by clamping
 * it. Nothing throws on bad input: a flaw costs the field, the record or the list entry around it.
 */
import {
  type BackgroundGradient,
  type BackgroundLayer,
  type BackgroundPhase,
  type BackgroundPose,
  BOX_SHAPES,
  BOX_TARGETS,
  type Edges,
  FRAME_CORNERS,
  FRAME_SIDES,
  GLOW_BLENDS,
  LAYER_KINDS,
  type LayerBox,
  type LayerFill,
  type LayerShadow,
  type Pair,
  PHASE_KINDS,
  REVEAL_DIRECTIONS,
  SKETCH_SECTORS,
} from './background-layer.ts'
import { clampRange } from './clamp-range.ts'

type Fields = Record<string, unknown>

/** Keeps what can be drawn of any value; null when that is nothing. */
export function normalizeBackgroundSpec(value: unknown): BackgroundLayer[] | null {
  return recordsOf(value, layerOf) ?? null
}

/**
 * The angle and at least one complete colour stop are required, otherwise the result is null.
 */
export function normalizeBackgroundGradient(value: unknown): BackgroundGradient | null {
  return recordOf(value, gradientOf) ?? null
}

function normalizeBackgroundPhase(value: unknown): BackgroundPhase | undefined {
  return recordOf(value, (phase) => {
    const kind = oneOf(phase.kind, PHASE_KINDS)
    const duration = positive(phase.duration)
    // A duration of 0 reads as undefined, so a phase that takes no time is dropped whole, as is
    // one of unknown kind.
    if (!kind || !duration) return undefined
    return {
      kind,
      duration,
      ease: text(phase.ease),
      delay: finite(phase.delay),
      direction: oneOf(phase.direction, [...REVEAL_DIRECTIONS, 'mixed']),
      amount: finite(phase.amount),
      stagger: atLeast(phase.stagger, 0),
    }
  })
}

function layerOf(layer: Fields): BackgroundLayer | undefined {
  const id = text(layer.id)
  const kind = oneOf(layer.kind, LAYER_KINDS)
  // An empty id counts as missing. Other fields may be undefined without costing the layer, but
  // their keys stay on the object.
  if (!id || !kind) return undefined
  return {
    id,
    kind,
    box: recordOf(layer.box, boxOf),
    fill: recordOf(layer.fill, fillOf),
    stroke: recordOf(layer.stroke, strokeOf),
    glow: recordOf(layer.glow, glowOf),
    shadows: recordsOf(layer.shadows, shadowOf),
    seed: finite(layer.seed),
    marker: recordOf(layer.marker, markerOf),
    sketch: recordOf(layer.sketch, sketchOf),
    frame: recordOf(layer.frame, frameOf),
    animation: recordOf(layer.animation, animationOf),
  }
}

/**
 * Returns a record even when no field could be read, so an empty box stays an empty box and does
 * not vanish.
 */
function boxOf(box: Fields): LayerBox {
  return {
    shape: oneOf(box.shape, BOX_SHAPES),
    radius: clamped(box.radius, 0, 0.5),
    padding: edges(box.padding),
    offset: pair(box.offset),
    rotation: finite(box.rotation),
    crop: recordOf(box.crop, (crop) => unlessEmpty({ x: span(crop.x), y: span(crop.y) })),
    target: oneOf(box.target, BOX_TARGETS),
  }
}

function fillOf(fill: Fields): LayerFill {
  const slice = edges(fill.slice)
  // An empty colour string passes here, whereas an empty texture URL is turned into undefined
  // below.
  return {
    color: text(fill.color),
    opacity: clamped(fill.opacity, 0, 1),
    gradient: recordOf(fill.gradient, gradientOf),
    textureUrl: text(fill.textureUrl) || undefined,
    textureScale: positive(fill.textureScale),
    textureFit: oneOf(fill.textureFit, ['tile', 'stretch']),
    slice: slice?.every((width) => width >= 0) ? slice : undefined,
  }
}

/**
 * Stops without a numeric offset or a colour are left out. If none remains, recordsOf gives
 * undefined and the whole gradient goes, while missing opacity stops cost nothing.
 */
function gradientOf(gradient: Fields): BackgroundGradient | undefined {
  const angle = finite(gradient.angle)
  const stops = recordsOf(gradient.stops, (stop) => {
    const [offset, color] = [finite(stop.offset), text(stop.color)]
    return offset === undefined || color === undefined ? undefined : { offset, color }
  })
  // Compared with undefined because an angle of 0 is valid and must not be taken for a missing
  // one.
  if (angle === undefined || !stops) return undefined
  return {
    angle,
    stops,
    shape: oneOf(gradient.shape, ['linear', 'radial']),
    focus: pair(gradient.focus),
    opacityStops: recordsOf(gradient.opacityStops, (stop) => {
      const [offset, alpha] = [finite(stop.offset), finite(stop.alpha)]
      return offset === undefined || alpha === undefined ? undefined : { offset, alpha }
    }),
  }
}

function strokeOf(stroke: Fields): BackgroundLayer['stroke'] {
  const [color, width] = [text(stroke.color), positive(stroke.width)]
  // A stroke of width 0 is dropped together with its colour.
  if (color === undefined || !width) return undefined
  return { color, width, align: oneOf(stroke.align, ['inner', 'center', 'outer']) }
}

function glowOf(glow: Fields): BackgroundLayer['glow'] {
  const [color, radius] = [text(glow.color), positive(glow.radius)]
  if (color === undefined || !radius) return undefined
  // A negative strength becomes 0. The open upper end leaves every finite value above that as it
  // is.
  const strength = clamped(glow.strength, 0, Infinity)
  return { color, radius, strength, blend: oneOf(glow.blend, GLOW_BLENDS) }
}

/**
 * Only the colour is required. A blur of 0 becomes undefined but the shadow stays.
 */
function shadowOf(shadow: Fields): LayerShadow | undefined {
  const color = text(shadow.color)
  if (color === undefined) return undefined
  return {
    color,
    offset: pair(shadow.offset),
    blur: positive(shadow.blur),
    spread: finite(shadow.spread),
    opacity: clamped(shadow.opacity, 0, 1),
  }
}

/**
 * Passes below 1 are dropped, not raised to 1. The value of grain stands in for gaps when gaps is
 * no finite number, so a grain of 0.3 alone gives gaps of 0.3; a negative gaps is finite, hides
 * grain and is then dropped itself.
 */
function markerOf(marker: Fields): BackgroundLayer['marker'] {
  return {
    thickness: positive(marker.thickness),
    wobble: atLeast(marker.wobble, 0),
    tilt: finite(marker.tilt),
    passes: atLeast(marker.passes, 1),
    gaps: atLeast(finite(marker.gaps) ?? marker.grain, 0),
  }
}

function sketchOf(sketch: Fields): BackgroundLayer['sketch'] {
  // Wrapping and flattening accepts one word as well as a list: 't' becomes ['t']. A missing value
  // becomes [undefined], matches no sector and ends as undefined.
  const front = someOf([sketch.front].flat(), SKETCH_SECTORS)
  return {
    loops: atLeast(sketch.loops, 1),
    wobble: atLeast(sketch.wobble, 0),
    drift: atLeast(sketch.drift, 0),
    tilt: finite(sketch.tilt),
    front: front?.length ? front : undefined,
  }
}

/**
 * An empty list of corners or sides is kept as empty, distinct from a missing one, which is
 * undefined.
 */
function frameOf(frame: Fields): BackgroundLayer['frame'] {
  return {
    corners: someOf(frame.corners, FRAME_CORNERS),
    sides: someOf(frame.sides, FRAME_SIDES),
    arm: atLeast(frame.arm, 0),
  }
}

function animationOf(animation: Fields): BackgroundLayer['animation'] {
  // A null state is turned into undefined first, since unlessEmpty would otherwise count it as a
  // value and keep an animation with nothing in it.
  return unlessEmpty({
    in: normalizeBackgroundPhase(animation.in),
    out: normalizeBackgroundPhase(animation.out),
    loop: normalizeBackgroundPhase(animation.loop),
    state: (animation.state ?? undefined) as BackgroundPose | undefined,
  })
}

function recordOf<T>(value: unknown, read: (fields: Fields) => T | undefined): T | undefined {
  // Null and arrays are also of type object, so both have to be excluded by hand.
  const isRecord = typeof value === 'object' && value !== null && !Array.isArray(value)
  return isRecord ? read(value as Fields) : undefined
}

function recordsOf<T>(value: unknown, read: (fields: Fields) => T | undefined): T[] | undefined {
  if (!Array.isArray(value)) return undefined
  // Bad entries vanish without leaving a gap, and the others keep their order.
  const records = value.map((entry) => recordOf(entry, read)).filter((entry) => entry !== undefined)
  return records.length > 0 ? records : undefined
}

function unlessEmpty<T extends Fields>(record: T): T | undefined {
  // Only undefined counts as empty; 0, null and an empty string keep the record.
  return Object.values(record).some((value) => value !== undefined) ? record : undefined
}

function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined
}

function finite(value: unknown): number | undefined {
  // Unlike the global isFinite, this converts nothing, so the string '5' is refused along with NaN
  // and the infinities.
  return Number.isFinite(value) ? (value as number) : undefined
}

/**
 * Drops what lies below the minimum, where clamped would move it to the limit.
 */
function atLeast(value: unknown, minimum: number): number | undefined {
  const number = finite(value)
  return number !== undefined && number >= minimum ? number : undefined
}

function positive(value: unknown): number | undefined {
  // The fallback catches 0, which passes atLeast but is falsy.
  return atLeast(value, 0) || undefined
}

function clamped(value: unknown, minimum: number, maximum: number): number | undefined {
  const number = finite(value)
  return number === undefined ? undefined : clampRange(number, minimum, maximum)
}

function areNumbers(value: unknown, count: number): boolean {
  return Array.isArray(value) && value.length === count && value.every(Number.isFinite)
}

function pair(value: unknown): Pair | undefined {
  return areNumbers(value, 2) ? (value as Pair) : undefined
}

function edges(value: unknown): Edges | undefined {
  return areNumbers(value, 4) ? (value as Edges) : undefined
}

/**
 * Clamps both ends before sorting them: [0.9, -1] becomes [0.9, 0] and then [0, 0.9]. Any other
 * count of numbers gives undefined.
 */
function span(value: unknown): Pair | undefined {
  const ends = pair(value)?.map((end) => clampRange(end, 0, 1))
  return ends && [Math.min(...ends), Math.max(...ends)]
}

function oneOf<const T extends string>(value: unknown, words: readonly T[]): T | undefined {
  return words.find((word) => word === value)
}

/**
 * Filters the known words and not the input, so the result follows their order and has no
 * duplicates: ['top', 'x', 'left'] gives ['left', 'top'].
 */
function someOf<T extends string>(value: unknown, words: readonly T[]): T[] | undefined {
  return Array.isArray(value) ? words.filter((word) => value.includes(word)) : undefined
}
