/*
 * Computes the outlines of a marker stroke across a box, the same ones for the same seed. `bandOf`
 * settles height, tilt and unsteadiness; from these come both a single outline of the whole stroke
 * and the thin strands that are painted, and `ribbon` closes each into a polygon. Random choices
 * read `seededNoise` at fixed indices, so changing an index changes the look of stored seeds.
 */
import type { MarkerLook, Pair } from '../background-layer.ts'
import { clampRange } from '../clamp-range.ts'
import { boundsOfPoints, type Point, type Rect } from './rectangles.ts'
import { seededNoise } from './seeded-noise.ts'

/** Each fragment of a text gets a stroke of its own by this step in the seed. */
export const MARKER_FRAGMENT_SEED_STEP = 37

/**
 * The default, and also the wobble at which `unsteadiness` is 1.
 */
const USUAL_WOBBLE = 0.05
const EDGE_STEPS = 6
const STRANDS = 26
/**
 * Strands are taller than their spacing, so that neighbours leave no slit between them.
 */
const STRAND_OVERLAP = 1.2
const RAGGED_END = 0.015
const WAVE_HEIGHT = 0.03
const MAX_GAPS = 3

export function markerPassCount(marker: MarkerLook = {}): number {
  return clampRange(Math.round(marker.passes ?? 1), 1, 4)
}

/** The outline of a whole stroke, for its bounds and its shadow. */
export function markerStroke(rect: Rect, marker: MarkerLook = {}, seed = 0): Point[] {
  const { height, wobble, unsteadiness, rise } = bandOf(rect, marker, seed)
  const taper = (height / 2) * 0.12 * unsteadiness * signedNoise(seed, 5)
  // Since `side` runs from -1 to 1, a positive value moves both ends outwards and a negative one
  // moves both inwards.
  const shear = height * 0.35 * unsteadiness * signedNoise(seed, 7)
  const jitter = (height / 2) * wobble
  return ribbon((along, step) => {
    const side = 2 * along - 1
    const centre = rect.y + rect.height / 2 + rise * side
    const half = height / 2 + taper * side
    // Neighbouring steps share a jitter value: steps 0 to 6 use knots 0, 0, 1, 1, 2, 2, 3.
    const knot = Math.floor(step / 2)
    return {
      x: rect.x + rect.width * along + shear * side,
      top: centre - half + jitter * signedNoise(seed, knot),
      bottom: centre + half + jitter * signedNoise(seed, knot + 41),
    }
  })
}

/** What one pass paints: thin overlapping strands, some of them run dry in places. */
export function markerStrands(rect: Rect, marker: MarkerLook = {}, seed = 0): Point[][] {
  const { height, unsteadiness, rise } = bandOf(rect, marker, seed)
  const gaps = clampRange(marker.gaps ?? 0.12, 0, 1)
  // A 40 px box at the default thickness has a band of 36.8 px, so the strands lie about 1.4 px
  // apart.
  const spacing = height / STRANDS
  const half = (spacing * STRAND_OVERLAP) / 2
  const phase = seededNoise(seed, 60) * 2 * Math.PI
  const cycles = 1 + seededNoise(seed, 61) * 1.5
  const ragged = rect.width * RAGGED_END * unsteadiness

  const polygonOf = (centre: number, [from, to]: Pair) =>
    ribbon((along) => {
      const x = from + (to - from) * along
      // Measured over the whole box and not over the piece, so that the pieces of a cut strand
      // stay on one common wave.
      const across = (x - rect.x) / rect.width
      const wave = Math.sin(phase + across * cycles * 2 * Math.PI) * rect.height * WAVE_HEIGHT
      const y = centre + rise * (2 * across - 1) + wave
      return { x, top: y - half, bottom: y + half }
    })

  return Array.from({ length: STRANDS }, (_, strand) => {
    const base = 13 * strand + 1
    const centre = rect.y + (rect.height - height) / 2 + spacing * (strand + 0.5)
    const whole: Pair = [
      rect.x + ragged * seededNoise(seed, base),
      rect.x + rect.width - ragged * seededNoise(seed, base + 1),
    ]
    // The outermost strands stay whole, which keeps the edges of the band closed.
    const isInner = strand > 0 && strand < STRANDS - 1
    // The default of 0.12 cuts about a quarter of the inner strands; from about 0.46 upwards every
    // inner strand is cut.
    const isCut = isInner && seededNoise(seed, base + 2) < gaps * 2.2
    return (isCut ? markerGapSegments(whole, gaps, seed, base) : [whole])
      .filter(([from, to]) => to > from && to - from >= rect.width * 0.01)
      .map((piece) => polygonOf(centre, piece))
  }).flat()
}

export function markerBounds(rect: Rect, marker: MarkerLook = {}, seed = 0): Rect {
  // Strands and outline waver independently, so neither is sure to contain the other.
  const points = [...markerStrands(rect, marker, seed).flat(), ...markerStroke(rect, marker, seed)]
  return boundsOfPoints(points) ?? rect
}

function markerGapSegments([from, to]: Pair, gaps: number, seed: number, base: number): Pair[] {
  // Noise stays below 1, so this gives 1 to 3 holes.
  const count = 1 + Math.floor(seededNoise(seed, base + 3) * MAX_GAPS)
  const holes = Array.from({ length: count }, (_, index) => {
    // From 3 to 16 percent of the strand before the last factor, which is 0.62 at the default
    // `gaps`.
    const length = (to - from) * (0.03 + 0.13 * seededNoise(seed, base + 20 + index)) * (0.5 + gaps)
    const start = from + (to - from) * (0.05 + 0.9 * seededNoise(seed, base + 40 + index))
    return { start, end: Math.min(to, start + length) }
  }).sort((a, b) => a.start - b.start)

  const pieces: Pair[] = []
  let position = from
  for (const { start, end } of holes) {
    if (start > position) pieces.push([position, start])
    // Holes are sorted by start but may overlap. After one from 10 to 30, another from 15 to 20
    // must not move the position back.
    position = Math.max(position, end)
  }
  if (position < to) pieces.push([position, to])
  return pieces
}

/**
 * `rise` is half the climb across the box, so the centre line runs from minus to plus that amount:
 * 2 degrees over 100 px give about 1.75. Without a `tilt` the seed picks one within 2.2 degrees
 * either way, and a wobble of 0 also removes the ragged ends.
 */
function bandOf(rect: Rect, marker: MarkerLook, seed: number) {
  const wobble = Math.max(0, marker.wobble ?? USUAL_WOBBLE)
  const tiltDegrees = marker.tilt ?? 2.2 * signedNoise(seed, 3)
  return {
    height: rect.height * clampRange(marker.thickness ?? 0.92, 0.05, 1.4),
    wobble,
    unsteadiness: Math.min(2, wobble / USUAL_WOBBLE),
    rise: (Math.tan((tiltDegrees * Math.PI) / 180) * rect.width) / 2,
  }
}

/** Along the top edge and back along the bottom edge. */
function ribbon(
  at: (along: number, step: number) => { x: number; top: number; bottom: number },
): Point[] {
  const sections = Array.from({ length: EDGE_STEPS + 1 }, (_, step) => at(step / EDGE_STEPS, step))
  return [
    ...sections.map(({ x, top }) => ({ x, y: top })),
    ...sections.map(({ x, bottom }) => ({ x, y: bottom })).toReversed(),
  ]
}

function signedNoise(seed: number, index: number): number {
  return 2 * seededNoise(seed, index) - 1
}
