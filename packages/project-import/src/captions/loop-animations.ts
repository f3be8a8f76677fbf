/*
 * Turns a caption's named loop into validated `CaptionAnimation` values. The wave is built from
 * the caption's own duration and amplitude; other names are looked up among the presets, whose
 * animators are copied, tuned by `loopAnimationParams` and then converted. Tuning edits the older
 * animator form, so it has to come before `convertTextAnimator`. An undefined result means an
 * unknown name, while a wave that would not move gives an empty list.
 */
import { CaptionAnimation, secondsToTicks } from '@kavrix/editor-document'

import { isFiniteNumber, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import {
  convertTextAnimator,
  legacyLoopPresets,
  type LoopPreset,
  validated,
} from '../text/index.ts'

type Animator = LoopPreset['animators'][number]
type Parameter = LoopPreset['specs'][number]['name']

/** Besides the two ends of its range, a caption may tune how far this loop turns. */
const JITTER_ROTATION = { name: 'rotation', min: 0, max: 90 } as const

/** The animations of a named loop; nothing for a name that is none. */
export function loopAnimationsOf(
  config: SavedRecord,
  name: unknown,
): CaptionAnimation[] | undefined {
  if (name === 'wave') return wavesOf(config)
  const preset = legacyLoopPresets.loops.get(name)
  if (!preset) return undefined
  const { animators, anchorGrouping, specs } = preset
  const parameters = recordOrEmpty(config.loopAnimationParams)
  // Tuning writes into the animator, so it needs a deep copy; otherwise one caption's settings
  // would leak into the shared preset and from there into later captions.
  return structuredClone(animators).map((animator) => {
    for (const spec of name === 'jitter' ? [JITTER_ROTATION, ...specs] : specs) {
      const value = parameters[spec.name]
      if (!isFiniteNumber(value)) continue
      // Out-of-range values are clamped, not refused: a jitter `rotation` of 120 becomes 90.
      tune(animator, spec.name, Math.min(spec.max, Math.max(spec.min, value)))
    }
    const loop = convertTextAnimator(animator, { anchorGrouping })
    return validated(CaptionAnimation, { ...loop, clock: 'span', presetId: name })
  })
}

function wavesOf(config: SavedRecord): CaptionAnimation[] {
  const duration = Number(config.loopAnimationDuration ?? 1.6)
  const height = Number(config.loopAnimationAmplitude ?? 14)
  if (secondsToTicks(duration) <= 0 || height === 0) return []
  const selector = { basedOn: 'chars' }
  const loop = convertTextAnimator({
    phase: 'loop',
    duration,
    selector,
    properties: { y: -height },
  })
  // The wave travels along the line by distance, not from letter to letter.
  if (loop.split.by !== 'whole') loop.split.stagger.loopOffset = { periods: -0.1, per: 'em' }
  return [validated(CaptionAnimation, { ...loop, clock: 'line', presetId: 'wave' })]
}

function tune(animator: Animator, parameter: Parameter, value: number): void {
  const pose = animator.properties
  switch (parameter) {
    case 'travel':
      // The preset's sign gives the direction and the value only its size; a missing `y` counts as
      // negative. Subtracting from 0 keeps a value of 0 from becoming -0.
      pose.y = (pose.y ?? -1) < 0 ? 0 - value : value
      break
    case 'rotation':
      pose.rotation = (pose.rotation ?? 1) < 0 ? 0 - value : value
      break
    case 'rotationMin':
    case 'rotationMax':
      tuneRotationRange(animator, parameter, value)
      break
    case 'scale':
      pose.scaleX = pose.scaleY = value / 100
      break
    case 'opacity':
      pose.opacity = value / 100
      break
    case 'blur':
      pose.blur = value
      break
    case 'period':
      animator.duration = value
      break
    case 'stagger':
      animator.loopStagger = value
      break
    case 'wiggleSpeed':
      for (const wiggle of animator.selectors ?? []) wiggle.wigglesPerSecond = value
  }
}

/** Moves one end of the range of degrees that the pose, the selector and the wiggle span together. */
function tuneRotationRange(animator: Animator, end: Parameter, degrees: number): void {
  const [wiggle] = animator.selectors ?? []
  const weight = animator.selector.amount / 100
  if (!wiggle || weight <= 0) return
  const { rotation = 0 } = animator.properties
  // With rotation 10, full weight and amounts of -100 and 100, the ends are -10 and 10 degrees.
  // Setting `rotationMax` to 20 gives a reach of 20, so rotation becomes 20 and the amounts -50
  // and 100.
  const ends = [wiggle.minAmount, wiggle.maxAmount].map(
    (amount) => (amount * rotation * weight) / 100,
  )
  const low = end === 'rotationMin' ? degrees : Math.min(...ends, degrees)
  const high = end === 'rotationMax' ? degrees : Math.max(...ends, degrees)
  const reach = Math.max(Math.abs(low), Math.abs(high))
  const isNegative = rotation < 0
  animator.properties.rotation = (isNegative ? 0 - reach : reach) / weight
  // A range of 0 to 0 has no reach to divide by; the zero rotation set above already stops the
  // turn.
  if (reach === 0) return
  // Under a negative rotation the ends swap and change sign, which keeps the minimum amount below
  // the maximum.
  wiggle.minAmount = ((isNegative ? 0 - high : low) / reach) * 100
  wiggle.maxAmount = ((isNegative ? 0 - low : high) / reach) * 100
}
