/**
 * Holds the animators that stored captions refer to by name: looping presets with the bounds of
 * what a caption may tune, and one entrance animator. Small builders and shared constants supply
 * curves, wiggles and ranges, LOOPS combines them, and legacyLoopPresets hands them out.
 * Everything is built once when the module loads and some presets share the same curve objects, so
 * tuning has to work on a copy, or it would leak into other captions.
 */
type Handle = { time: number; value: number }
type Handles = { handleOut: Handle; handleIn: Handle }

type Wiggle = {
  kind: 'wiggly'
  mode: 'intersect' | 'subtract'
  minAmount: number
  maxAmount: number
  wigglesPerSecond: number
  correlation: number
  randomSeed: number
}

/** An animator in its stored form. */
type PresetAnimator = {
  id: string
  phase: 'in' | 'loop'
  duration: number
  properties: Partial<
    Record<'y' | 'rotation' | 'scaleX' | 'scaleY' | 'opacity' | 'blur', number>
  > & {
    charRange?: 'full'
  }
  selector: {
    basedOn: 'chars' | 'lines'
    amount: number
    feather: number
    /**
     * A curve is given either as handles here or by its GSAP name in gsapEase; no preset below
     * sets both.
     */
    easing?: Handles
    gsapEase?: string
    randomizeOrder?: true
    randomSeed?: number
  }
  selectors?: Wiggle[]
  timeEasing?: Handles
  timeGsapEase?: string
  /**
   * Set by the entrance animator; the loops carry loopStagger instead.
   */
  stagger?: number
  loopStagger?: number
}

type LoopParameter =
  | 'travel'
  | 'rotation'
  | 'rotationMin'
  | 'rotationMax'
  | 'scale'
  | 'opacity'
  | 'blur'
  | 'period'
  | 'stagger'
  | 'wiggleSpeed'

export type LoopPreset = {
  animator: PresetAnimator
  anchorGrouping: 'character' | 'all'
  /** What a caption may tune, in the order in which it is applied. */
  specs: readonly (readonly [name: LoopParameter, min: number, max: number])[]
}

/**
 * Takes its numbers in the order of a CSS cubic-bezier(): 0.42, 0, 0.58, 1 is ease-in-out, with
 * handleOut at time 0.42 and handleIn at time 0.58.
 */
function bezier(x1: number, y1: number, x2: number, y2: number): Handles {
  return { handleOut: { time: x1, value: y1 }, handleIn: { time: x2, value: y2 } }
}

function wiggle(
  mode: Wiggle['mode'],
  minAmount: number,
  wigglesPerSecond: number,
  correlation: number,
): Wiggle {
  const kind = 'wiggly'
  // The upper amount and the seed are fixed, so wiggle('intersect', -100, 2, 50) ranges from -100
  // to 100.
  return { kind, mode, minAmount, maxAmount: 100, wigglesPerSecond, correlation, randomSeed: 0 }
}

const EASE_IN_OUT = bezier(0.42, 0, 0.58, 1)
/**
 * The first handle's value lies above 1, so the curve slightly overshoots its end before it
 * settles there.
 */
const QUICK_RISE = bezier(0.014473664133172286, 1.043421092786287, 0.58, 1)
/**
 * Spread first in a selector, so that a preset can override a part: charTilt raises feather from
 * 25 to 100.
 */
const EVERY_CHARACTER = { basedOn: 'chars', amount: 100, feather: 25 } as const

/**
 * The const assertions keep these as tuples with a literal name; plain arrays would not fit the
 * type of specs.
 */
const PERIOD = ['period', 0.2, 6] as const
const STAGGER = ['stagger', 0, 1] as const
const TRAVEL = ['travel', 0, 200] as const
const ROTATION = ['rotation', 0, 90] as const
/**
 * These bounds are on another scale than the stored animators: scaleX is 1.3 there, far below 50.
 * The same goes for opacity, stored as 0.36 but tuned from 0 to 100.
 */
const SCALE = ['scale', 50, 200] as const
/**
 * Offered by jitter and charBlink, whose wiggles run at 2 a second; the wiggle of charScaleRipple
 * has speed 0 and gets no such spec.
 */
const WIGGLE_SPEED = ['wiggleSpeed', 0, 10] as const

/**
 * The keys, not the animator ids, become the lookup names in legacyLoopPresets: charBlink is
 * found, char-blink-loop is not. The presets with a loopStagger of 0, scalePulse and softDefocus,
 * offer no STAGGER.
 */
const LOOPS: Record<string, LoopPreset> = {
  jitter: {
    animator: {
      id: 'jitter-loop',
      phase: 'loop',
      duration: 3,
      properties: { rotation: -30 },
      selector: {
        basedOn: 'chars',
        amount: 57,
        feather: 100,
        easing: EASE_IN_OUT,
        randomizeOrder: true,
        randomSeed: 162,
      },
      selectors: [wiggle('intersect', -100, 2, 50)],
      loopStagger: 1,
    },
    anchorGrouping: 'character',
    specs: [
      ROTATION,
      ['rotationMin', -90, 90],
      ['rotationMax', -90, 90],
      TRAVEL,
      PERIOD,
      WIGGLE_SPEED,
      STAGGER,
    ],
  },
  charBlink: {
    animator: {
      id: 'char-blink-loop',
      phase: 'loop',
      duration: 1,
      properties: { opacity: 0.36 },
      timeGsapEase: 'back.out(1.7)',
      selector: { ...EVERY_CHARACTER, easing: EASE_IN_OUT, randomizeOrder: true, randomSeed: 359 },
      selectors: [wiggle('subtract', 0, 2, 50)],
      loopStagger: 0.85,
    },
    anchorGrouping: 'character',
    specs: [['opacity', 0, 100], PERIOD, WIGGLE_SPEED, STAGGER],
  },
  charTilt: {
    animator: {
      id: 'char-tilt-loop',
      phase: 'loop',
      duration: 1.5,
      properties: { rotation: 45, charRange: 'full' },
      timeGsapEase: 'power2.in',
      selector: { ...EVERY_CHARACTER, feather: 100, gsapEase: 'power2.in' },
      loopStagger: 0.55,
    },
    anchorGrouping: 'character',
    specs: [ROTATION, PERIOD, STAGGER],
  },
  charBounce: {
    animator: {
      id: 'char-bounce-loop',
      phase: 'loop',
      duration: 1,
      properties: { y: 100, charRange: 'full' },
      timeEasing: bezier(0, 0.1868420651084498, 0, 0.9960525914242392),
      selector: {
        ...EVERY_CHARACTER,
        easing: bezier(0, 0.3131579348915502, 0, 0.9973684612073396),
      },
      loopStagger: 1,
    },
    anchorGrouping: 'all',
    specs: [TRAVEL, PERIOD, STAGGER],
  },
  charScaleRipple: {
    animator: {
      id: 'char-scale-ripple-loop',
      phase: 'loop',
      duration: 3,
      properties: { scaleX: 1.3, scaleY: 1.3, charRange: 'full' },
      timeGsapEase: 'power2.in',
      selector: { ...EVERY_CHARACTER, easing: QUICK_RISE },
      selectors: [wiggle('intersect', 0, 0, 0)],
      loopStagger: 1,
    },
    anchorGrouping: 'character',
    specs: [SCALE, PERIOD, STAGGER],
  },
  softBounce: {
    animator: {
      id: 'soft-bounce-loop',
      phase: 'loop',
      duration: 1.5,
      properties: { y: -100, charRange: 'full' },
      timeGsapEase: 'power2.in',
      selector: { basedOn: 'lines', amount: 100, feather: 100, gsapEase: 'power2.in' },
      loopStagger: 0.55,
    },
    anchorGrouping: 'all',
    specs: [TRAVEL, PERIOD, STAGGER],
  },
  scalePulse: {
    animator: {
      id: 'scale-pulse-loop',
      phase: 'loop',
      duration: 0.6,
      properties: { y: -10, scaleX: 0.8, scaleY: 0.8 },
      timeGsapEase: 'power2.in',
      selector: { ...EVERY_CHARACTER, easing: EASE_IN_OUT },
      loopStagger: 0,
    },
    anchorGrouping: 'all',
    specs: [SCALE, PERIOD],
  },
  softDefocus: {
    animator: {
      id: 'soft-defocus-loop',
      phase: 'loop',
      duration: 1.5,
      properties: { blur: 8 },
      timeGsapEase: 'power2.in',
      selector: { ...EVERY_CHARACTER, easing: QUICK_RISE },
      loopStagger: 0,
    },
    anchorGrouping: 'all',
    specs: [['blur', 0, 30], PERIOD],
  },
}

/**
 * Stands apart from LOOPS because it plays in phase 'in' and comes without specs or
 * anchorGrouping.
 */
const SLIDE_UP: PresetAnimator = {
  id: 'slide-up-in',
  phase: 'in',
  duration: 1,
  stagger: 0.7,
  properties: { y: 50 },
  timeGsapEase: 'power2.inOut',
  selector: {
    basedOn: 'lines',
    amount: 100,
    feather: 60,
    easing: bezier(0, 0.8171053434673109, 0.25, 1),
  },
}

/** The animators that stored captions name instead of holding them. Old projects depend on every number. */
export const legacyLoopPresets = {
  loops: new Map<unknown, LoopPreset>(Object.entries(LOOPS)),
  slideUp: SLIDE_UP,
}
