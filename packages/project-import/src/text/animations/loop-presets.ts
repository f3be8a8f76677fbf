/**
 * Holds the built-in text animations that stored captions refer to by name, as plain data in the
 * stored animator format. Each loop pairs its animators with the specs of the values a caption may
 * tune, and specsOf builds those from the loop's defaults and the shared ranges. The helpers above
 * the table only shorten its entries. The loops are exported as a Map, so a saved name such as
 * "constructor" finds nothing, while the slide-up entry is exported apart because it has no
 * tunable values.
 */
type Handle = { time: number; value: number }
type Handles = { handleOut: Handle; handleIn: Handle }

/**
 * Amounts are percentages that may be negative: jitter swings from -100 to 100, the other loops
 * start at 0.
 */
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
  /**
   * The field names are those that splitOf in animator-split.ts reads from saved animators, so
   * renaming one here would quietly bring in a default there.
   */
  id: string
  phase: 'in' | 'loop'
  duration: number
  properties: Partial<
    Record<'y' | 'rotation' | 'scaleX' | 'scaleY' | 'opacity' | 'blur', number>
  > & {
    charRange?: 'full'
  }
  /**
   * `easing` and `gsapEase` are two ways to give the same curve; each entry below sets one of
   * them. The seed goes with `randomizeOrder`, and keeps the shuffled order the same on every run.
   */
  selector: {
    basedOn: 'chars' | 'lines'
    amount: number
    feather: number
    easing?: Handles
    gsapEase?: string
    randomizeOrder?: true
    randomSeed?: number
  }
  selectors?: Wiggle[]
  /**
   * These shape the movement over time, while the easings inside `selector` shape how strongly
   * each piece is selected.
   */
  timeEasing?: Handles
  timeGsapEase?: string
  stagger?: number
  /**
   * Zero is not the same as absent: staggerOf in animator-split.ts still makes a loop offset from
   * 0 and makes none from undefined.
   */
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

/** What a caption may tune of a loop. The default is the value of the loop as it is. */
type LoopSpec = {
  /**
   * Names the tuned quantity, not an animator property: `travel` stands for the `y` distance and
   * `period` for the duration in seconds.
   */
  name: LoopParameter
  min: number
  max: number
  step: number
  unit?: '°' | 'px' | 's' | '%' | '/s'
  /**
   * Need not fall on a step: jitter's -17.1 has a step of 1, so rounding defaults to steps would
   * change the loop.
   */
  default: number
}

export type LoopPreset = {
  animators: PresetAnimator[]
  anchorGrouping: 'character' | 'all'
  /** In the order in which they are applied. */
  specs: LoopSpec[]
}

/**
 * Takes the four numbers in the order of CSS `cubic-bezier`, so (0.42, 0, 0.58, 1) is the familiar
 * ease-in-out.
 */
function bezier(x1: number, y1: number, x2: number, y2: number): Handles {
  return { handleOut: { time: x1, value: y1 }, handleIn: { time: x2, value: y2 } }
}

/**
 * The upper amount of 100 and the seed of 0 are the same for every wiggle here; only the lower
 * amount, speed and correlation vary.
 */
function wiggle(
  mode: Wiggle['mode'],
  minAmount: number,
  wigglesPerSecond: number,
  correlation: number,
): Wiggle {
  const kind = 'wiggly'
  return { kind, mode, minAmount, maxAmount: 100, wigglesPerSecond, correlation, randomSeed: 0 }
}

const EASE_IN_OUT = bezier(0.42, 0, 0.58, 1)
/**
 * The first handle's value lies slightly above 1, so limiting handles to the range 0 to 1 would
 * alter the curve.
 */
const QUICK_RISE = bezier(0.014473664133172286, 1.043421092786287, 0.58, 1)
/**
 * Meant to be spread first, so that later keys win: charTilt raises the feather from 25 to 100
 * this way.
 */
const EVERY_CHARACTER = { basedOn: 'chars', amount: 100, feather: 25 } as const

/**
 * The record type demands a range for every parameter, so adding a name to `LoopParameter` does
 * not compile until it has one here.
 */
const RANGES: Record<LoopParameter, Omit<LoopSpec, 'name' | 'default'>> = {
  travel: { min: 0, max: 200, step: 1, unit: 'px' },
  rotation: { min: 0, max: 90, step: 1, unit: '°' },
  rotationMin: { min: -90, max: 90, step: 1, unit: '°' },
  rotationMax: { min: -90, max: 90, step: 1, unit: '°' },
  scale: { min: 50, max: 200, step: 1, unit: '%' },
  opacity: { min: 0, max: 100, step: 1, unit: '%' },
  blur: { min: 0, max: 30, step: 0.5, unit: 'px' },
  period: { min: 0.2, max: 6, step: 0.1, unit: 's' },
  stagger: { min: 0, max: 1, step: 0.05 },
  wiggleSpeed: { min: 0, max: 10, step: 0.5, unit: '/s' },
}

/**
 * Specs come out in the order the defaults are written, and that is the order in which they are
 * applied, so reordering keys in a `specsOf` call changes behaviour. `{ scale: 80, period: 0.6 }`
 * gives scale from 50 to 200 % with default 80, then period from 0.2 to 6 s with default 0.6. A
 * parameter left out cannot be tuned.
 */
function specsOf(defaults: Partial<Record<LoopParameter, number>>): LoopSpec[] {
  return (Object.entries(defaults) as [LoopParameter, number][]).map(([name, value]) => ({
    name,
    ...RANGES[name],
    default: value,
  }))
}

/**
 * Each default restates a value from its animator in the unit of its spec, so the two have to
 * change together: opacity 0.36 is 36 %, scaleX 1.3 is 130 %. Travel drops the sign, being 100
 * both for charBounce's y of 100 and softBounce's of -100. Jitter's limits combine two values: -30
 * degrees at an amount of 57 % is -17.1, and its wiggle from -100 to 100 makes that a swing to
 * either side.
 */
const LOOPS: Record<string, LoopPreset> = {
  jitter: {
    animators: [
      {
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
    ],
    anchorGrouping: 'character',
    specs: specsOf({
      rotationMin: -17.1,
      rotationMax: 17.1,
      travel: 0,
      period: 3,
      wiggleSpeed: 2,
      stagger: 1,
    }),
  },
  charBlink: {
    animators: [
      {
        id: 'char-blink-loop',
        phase: 'loop',
        duration: 1,
        properties: { opacity: 0.36 },
        timeGsapEase: 'back.out(1.7)',
        selector: {
          ...EVERY_CHARACTER,
          easing: EASE_IN_OUT,
          randomizeOrder: true,
          randomSeed: 359,
        },
        selectors: [wiggle('subtract', 0, 2, 50)],
        loopStagger: 0.85,
      },
    ],
    anchorGrouping: 'character',
    specs: specsOf({ opacity: 36, period: 1, wiggleSpeed: 2, stagger: 0.85 }),
  },
  charTilt: {
    animators: [
      {
        id: 'char-tilt-loop',
        phase: 'loop',
        duration: 1.5,
        properties: { rotation: 45, charRange: 'full' },
        timeGsapEase: 'power2.in',
        selector: { ...EVERY_CHARACTER, feather: 100, gsapEase: 'power2.in' },
        loopStagger: 0.55,
      },
    ],
    anchorGrouping: 'character',
    specs: specsOf({ rotation: 45, period: 1.5, stagger: 0.55 }),
  },
  charBounce: {
    animators: [
      {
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
    ],
    anchorGrouping: 'all',
    specs: specsOf({ travel: 100, period: 1, stagger: 1 }),
  },
  charScaleRipple: {
    animators: [
      {
        id: 'char-scale-ripple-loop',
        phase: 'loop',
        duration: 3,
        properties: { scaleX: 1.3, scaleY: 1.3, charRange: 'full' },
        timeGsapEase: 'power2.in',
        selector: { ...EVERY_CHARACTER, easing: QUICK_RISE },
        selectors: [wiggle('intersect', 0, 0, 0)],
        loopStagger: 1,
      },
    ],
    anchorGrouping: 'character',
    specs: specsOf({ scale: 130, period: 3, stagger: 1 }),
  },
  softBounce: {
    animators: [
      {
        id: 'soft-bounce-loop',
        phase: 'loop',
        duration: 1.5,
        properties: { y: -100, charRange: 'full' },
        timeGsapEase: 'power2.in',
        selector: { basedOn: 'lines', amount: 100, feather: 100, gsapEase: 'power2.in' },
        loopStagger: 0.55,
      },
    ],
    anchorGrouping: 'all',
    specs: specsOf({ travel: 100, period: 1.5, stagger: 0.55 }),
  },
  scalePulse: {
    animators: [
      {
        id: 'scale-pulse-loop',
        phase: 'loop',
        duration: 0.6,
        properties: { y: -10, scaleX: 0.8, scaleY: 0.8 },
        timeGsapEase: 'power2.in',
        selector: { ...EVERY_CHARACTER, easing: EASE_IN_OUT },
        loopStagger: 0,
      },
    ],
    anchorGrouping: 'all',
    specs: specsOf({ scale: 80, period: 0.6 }),
  },
  softDefocus: {
    animators: [
      {
        id: 'soft-defocus-loop',
        phase: 'loop',
        duration: 1.5,
        properties: { blur: 8 },
        timeGsapEase: 'power2.in',
        selector: { ...EVERY_CHARACTER, easing: QUICK_RISE },
        loopStagger: 0,
      },
    ],
    anchorGrouping: 'all',
    specs: specsOf({ blur: 8, period: 1.5 }),
  },
}

/**
 * Typed as a tuple of one, so a reader can take the first element without checking for undefined.
 * It is an entry, not a loop, and therefore sets `stagger` and no `loopStagger`.
 */
const SLIDE_UP: [PresetAnimator] = [
  {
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
  },
]

/** The animators that stored captions name instead of holding them. Old projects depend on every number. */
export const legacyLoopPresets = {
  loops: new Map<unknown, LoopPreset>(Object.entries(LOOPS)),
  slideUp: SLIDE_UP,
}
