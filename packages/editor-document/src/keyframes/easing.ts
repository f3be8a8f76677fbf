/*
 * Turns linear progress into eased progress, for animation steps and for the segments of keyframe
 * tracks. The schema admits a straight line, a bezier or a named curve; a named curve is written
 * once, in its "out" form, and applyEasing mirrors it for the other directions. Beziers have two
 * solvers over the same cubic: applyEasing takes a fixed number of Newton steps, while
 * solveCubicBezier checks its result and can fall back on bisection.
 */
import { fraction, positiveNumber, z } from '../schema.ts'

const direction = z.enum(['in', 'out', 'inOut'])

export const Easing = z.union([
  z.literal('linear'),
  z.object({ bezier: z.tuple([fraction, z.number(), fraction, z.number()]) }),
  z.object({ curve: z.literal('power'), power: z.literal([1, 2, 3, 4]), direction }),
  z.object({ curve: z.literal('back'), direction, overshoot: z.number() }),
  z.object({ curve: z.literal('bounce'), direction }),
  z.object({ curve: z.enum(['sine', 'expo', 'circ']), direction }),
  z.object({
    curve: z.literal('elastic'),
    direction,
    amplitude: positiveNumber,
    period: positiveNumber,
  }),
])
export type Easing = z.infer<typeof Easing>

type Curve = Extract<Easing, { curve: string }>

export type BezierHandles = readonly [x1: number, y1: number, x2: number, y2: number]

export function applyEasing(easing: Easing, progress: number): number {
  if (easing === 'linear') return progress
  if ('bezier' in easing) return steppedBezier(easing.bezier, progress)
  const shape = (at: number) => curveShape(easing, at)
  switch (easing.direction) {
    case 'out':
      return shape(progress)
    case 'in':
      return 1 - shape(1 - progress)
    case 'inOut':
      // Each half is the "out" shape at half size, the first one turned around. With power 1 at
      // 0.25, shape(0.5) is 0.75, so the result is (1 - 0.75) / 2 = 0.125.
      return progress < 0.5 ? (1 - shape(1 - 2 * progress)) / 2 : (1 + shape(2 * progress - 1)) / 2
  }
}

/** The easing played backwards in time. */
export function reverseEasing(easing: Easing): Easing {
  if (easing === 'linear') return easing
  if ('bezier' in easing) {
    const [x1, y1, x2, y2] = easing.bezier
    // Both handles are mirrored through the middle of the curve and trade places: [0.42, 0, 1, 1]
    // becomes [0, 0, 0.58, 1].
    return { bezier: [1 - x2, 1 - y2, 1 - x1, 1 - y1] }
  }
  if (easing.direction === 'inOut') return easing
  return { ...easing, direction: easing.direction === 'in' ? 'out' : 'in' }
}

/** The "out" form of a curve; the other directions mirror it. */
function curveShape(easing: Curve, t: number): number {
  switch (easing.curve) {
    case 'power':
      // The exponent is one above the stored power, so power 1 is a quadratic curve: at 0.5 it
      // gives 1 - 0.5² = 0.75.
      return 1 - (1 - t) ** (easing.power + 1)
    case 'back':
      return 1 + (easing.overshoot + 1) * (t - 1) ** 3 + easing.overshoot * (t - 1) ** 2
    case 'sine':
      // In floating point the cosine of π/2 is not quite 0, so the start is returned exactly.
      return t === 0 ? 0 : Math.cos(((1 - t) * Math.PI) / 2)
    case 'circ':
      return Math.sqrt(1 - (1 - t) ** 2)
    case 'expo': {
      const rest = 1 - t
      // The blend with rest ** 6 makes both ends exact. The power of two alone would still leave 2
      // ** -10 at the end.
      return 1 - (2 ** (10 * (rest - 1)) * rest + rest ** 6 * (1 - rest))
    }
    case 'elastic':
      return elasticShape(easing.amplitude, easing.period, t)
    default:
      return bounceShape(t)
  }
}

function elasticShape(amplitude: number, period: number, t: number): number {
  if (t === 1) return 1
  // An amplitude below 1 lengthens the wave instead of lowering it: 0.5 with period 0.3 gives
  // height 1 and wave 0.6. The height must not fall below 1, or asin has no result.
  const height = Math.max(1, amplitude)
  const wave = amplitude < 1 ? period / amplitude : period
  // Shifts the sine so that the curve starts at 0: at t = 0 it contributes exactly -1 before the
  // final + 1.
  const shift = (wave / (2 * Math.PI)) * Math.asin(1 / height)
  return height * 2 ** (-10 * t) * Math.sin(((t - shift) * 2 * Math.PI) / wave) + 1
}

/**
 * Four parabolas that meet at 1, where the bounces hit; between the hits they dip to 0.75, 0.9375
 * and 0.984375.
 */
function bounceShape(t: number): number {
  if (t < 1 / 2.75) return 7.5625 * t ** 2
  if (t < 2 / 2.75) return 7.5625 * (t - 1.5 / 2.75) ** 2 + 0.75
  if (t < 2.5 / 2.75) return 7.5625 * (t - 2.25 / 2.75) ** 2 + 0.9375
  return 7.5625 * (t - 2.625 / 2.75) ** 2 + 0.984375
}

/** The cubic a·s³ + b·s² + c·s from 0 to 1 with two control values. */
function cubic(first: number, second: number) {
  const a = 3 * first - 3 * second + 1
  const b = 3 * second - 6 * first
  const c = 3 * first
  return {
    at: (s: number) => ((a * s + b) * s + c) * s,
    slopeAt: (s: number) => (3 * a * s + 2 * b) * s + c,
  }
}

function steppedBezier([x1, y1, x2, y2]: BezierHandles, progress: number): number {
  if (progress <= 0) return 0
  if (progress >= 1) return 1
  const x = cubic(x1, x2)
  let s = progress
  for (let step = 0; step < 8; step++) {
    const slope = x.slopeAt(s)
    // Dividing by a nearly flat slope would throw s far off, so the search ends with the s it has.
    if (Math.abs(slope) < 1e-6) break
    s = Math.min(1, Math.max(0, s - (x.at(s) - progress) / slope))
  }
  return cubic(y1, y2).at(s)
}

/**
 * The eased progress of a keyframe segment. Unlike the solver of the animation steps it falls back
 * on bisection, so that steep handles stay exact.
 */
export function solveCubicBezier([x1, y1, x2, y2]: BezierHandles, progress: number): number {
  if (progress <= 0) return 0
  if (progress >= 1) return 1
  const x = cubic(x1, x2)
  return cubic(y1, y2).at(newton(x, progress) ?? bisect(x, progress))
}

const SOLVED_WITHIN = 1e-7

/**
 * Gives undefined when the slope is too flat or eight steps do not suffice, and the caller then
 * bisects. For x(s) = s³ and target 0.001 the first step leaps to about 333, and the remaining
 * ones do not get back in time.
 */
function newton(x: ReturnType<typeof cubic>, target: number): number | undefined {
  let s = target
  for (let step = 0; step < 8; step++) {
    const miss = x.at(s) - target
    if (Math.abs(miss) < SOLVED_WITHIN) return s
    const slope = x.slopeAt(s)
    if (Math.abs(slope) < SOLVED_WITHIN) return undefined
    s -= miss / slope
  }
  return undefined
}

/**
 * Relies on x rising from 0 to 1, which holds while x1 and x2 lie within 0 to 1. The first try is
 * the target itself, later ones the middle of what remains.
 */
function bisect(x: ReturnType<typeof cubic>, target: number): number {
  let low = 0
  let high = 1
  let s = target
  for (let step = 0; step < 20; step++) {
    const miss = x.at(s) - target
    if (Math.abs(miss) < SOLVED_WITHIN) break
    if (miss > 0) high = s
    else low = s
    s = (low + high) / 2
  }
  return s
}
