/*
 * Builds the animation with which a word or a line of a caption appears. Most names lead to a
 * table of steps whose times are shares of the entry's length, scaled to ticks on use; textSlideUp
 * is converted from an older text preset instead. Both ways meet in one place, where the trigger,
 * the phase and the name are added and the result is validated, which throws on bad values.
 */
import {
  type AnimationStep,
  CaptionAnimation,
  type Easing,
  type Pose,
  secondsToTicks,
} from '@kavrix/editor-document'

import type { SavedRecord } from '../saved-values.ts'
import { convertTextAnimator, legacyLoopPresets, validated } from '../text/index.ts'

export type Trigger = 'word' | 'line'

type EntryPreset = {
  /** Each step stands at a share of the entry's length. */
  steps: [share: number, pose: Pose, easing: Easing][]
  /**
   * Carried into the finished animation by the spread in presetMotionOf, even if the entry has no
   * length.
   */
  room?: { scale: number; rotation: number }
}

const DEFAULT_SECONDS = { word: 0.15, line: 0.2 }
/**
 * About 10.3 degrees. Tilt and room of the flick use this one value, so they cannot drift apart.
 */
const FLICK_DEGREES = 32.4 / Math.PI
const CUBIC_OUT: Easing = { curve: 'power', power: 2, direction: 'out' }
/**
 * Serves the reveal and also replaces the steps of any preset whose length is zero.
 */
const APPEAR: EntryPreset['steps'] = [[0, { opacity: 0 }, 'linear']]

const backOut = (overshoot: number): Easing => ({ curve: 'back', direction: 'out', overshoot })

/**
 * A map, unlike a plain object, has no inherited keys, so a saved name such as toString finds
 * nothing and is reported as unknown.
 */
const ENTRY_PRESETS = new Map<unknown, EntryPreset>([
  ['reveal', { steps: APPEAR }],
  [
    'pop',
    {
      steps: [
        [0, { scaleX: 0.6, scaleY: 0.6, opacity: 0 }, backOut(2.2)],
        [0.55, { scaleX: 1.1, scaleY: 1.1, opacity: 1 }, CUBIC_OUT],
      ],
      room: { scale: 1.3, rotation: 0 },
    },
  ],
  ['slideUp', { steps: [[0, { y: 20, opacity: 0 }, CUBIC_OUT]] }],
  [
    'flick',
    {
      steps: [[0, { y: 10, rotation: -FLICK_DEGREES, scaleY: 0.85, opacity: 0 }, backOut(1.5)]],
      room: { scale: 1.1, rotation: FLICK_DEGREES },
    },
  ],
  [
    'floatDown',
    {
      steps: [
        [0, { y: -30, opacity: 0 }, CUBIC_OUT],
        [0.6, { y: 4, opacity: 1 }, { curve: 'power', power: 1, direction: 'inOut' }],
      ],
    },
  ],
  [
    'waveUp',
    {
      steps: [
        [
          0,
          { y: 40, scaleX: 0.9, scaleY: 0.9, opacity: 0 },
          { curve: 'power', power: 3, direction: 'out' },
        ],
        [
          0.55,
          { y: -8, scaleX: 1, scaleY: 1, opacity: 1 },
          { curve: 'elastic', direction: 'out', amplitude: 1, period: 0.35 },
        ],
      ],
    },
  ],
])

/**
 * Only a missing or null duration takes the default. A saved 0 stays 0 and makes the text appear
 * at once.
 */
export function entrySecondsOf(config: SavedRecord, trigger: Trigger): number {
  return Number(config[`${trigger}AnimationDuration`] ?? DEFAULT_SECONDS[trigger])
}

/** The animations of a named entry; nothing for a name that is none. */
export function entryAnimationsOf(
  config: SavedRecord,
  trigger: Trigger,
  name: unknown,
): CaptionAnimation[] | undefined {
  const motion =
    name === 'textSlideUp' ? slideUpMotion() : presetMotionOf(name, entrySecondsOf(config, trigger))
  if (!motion) return undefined
  // The fixed fields follow the spread so that they win over what the motion brings, such as a
  // split of its own.
  const entry = { ...motion, phase: 'in', trigger, split: { by: 'whole' }, presetId: name }
  return [validated(CaptionAnimation, entry)]
}

function slideUpMotion() {
  const [slideUp] = legacyLoopPresets.slideUp
  // The preset is shared, so the changed selector goes into a copy.
  return convertTextAnimator({ ...slideUp, selector: { ...slideUp.selector, basedOn: 'all' } })
}

function presetMotionOf(name: unknown, seconds: number) {
  const preset = ENTRY_PRESETS.get(name)
  if (!preset) return undefined
  const durationTicks = name === 'reveal' ? 0 : secondsToTicks(seconds)
  // At zero length all steps would fall on tick 0, so a single one takes their place. Otherwise a
  // floatDown of 0.2 s, 141,120,000 ticks, has its second step at 0.6 of that, 84,672,000.
  const steps = (durationTicks === 0 ? APPEAR : preset.steps).map(
    ([share, pose, easing]): AnimationStep => ({
      atTicks: Math.round(durationTicks * share),
      pose,
      easing,
    }),
  )
  return { ...preset, durationTicks, steps }
}
