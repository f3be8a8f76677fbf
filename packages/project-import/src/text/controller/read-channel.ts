/*
 * Reads one stored property track into a channel of poses that are measured against the resting
 * clip. The track as a whole is checked first; then each key passes through `readKey` for its
 * value and easing and through `poseOf`, which turns the value into a pose. Trouble leaves in
 * three ways: a report alone where the conversion goes on, a report with an undefined result where
 * the track is skipped, and a thrown error. An `UnrepresentableMotion` is thrown for motion that
 * is understood but has no equivalent, a plain `Error` for data that is malformed or unknown.
 */
import type { Easing, Pose } from '@kavrix/editor-document'

import type { ReportIssue } from '../../issues/index.ts'
import { recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { fieldsOutside } from '../stored-fields.ts'
import { reportUnknownFields, UnrepresentableMotion } from './findings.ts'

/** The clip as it stands when nothing moves it. */
export type RestingClip = {
  x: number
  y: number
  rotation: number
  opacity: number
  isText: boolean
  /** The properties that the clip's own keyframes animate. */
  keyframed: ReadonlySet<unknown>
}

/** The pose holds no field where the key is at rest. The easing leads to the next key. */
export type ChannelKey = { time: number; pose: Pose; easing: Easing }
export type Channel = { keys: ChannelKey[]; holdsBefore: boolean; holdsAfter: boolean }

type Property = {
  field: 'x' | 'y' | 'scaleX' | 'scaleY' | 'rotation' | 'opacity'
  /** The keyframed properties that the older editor took as the base of this motion. */
  reads: string[]
  /**
   * Set for motion along the clip's own axes. `expectRepresentable` lets it through only while the
   * clip is upright, because only then do those axes match the canvas axes.
   */
  isLocal?: true
}

/**
 * A map rather than a plain object, so that a stored name such as `constructor` finds nothing and
 * a value that is no string can be looked up too.
 */
const PROPERTIES = new Map<unknown, Property>([
  ['positionX', { field: 'x', reads: ['positionX'] }],
  ['positionY', { field: 'y', reads: ['positionY'] }],
  ['localPositionX', { field: 'x', reads: ['positionX', 'rotation'], isLocal: true }],
  ['localPositionY', { field: 'y', reads: ['positionY', 'rotation'], isLocal: true }],
  ['scaleX', { field: 'scaleX', reads: [] }],
  ['scaleY', { field: 'scaleY', reads: [] }],
  ['rotation', { field: 'rotation', reads: ['rotation'] }],
  ['alpha', { field: 'opacity', reads: [] }],
])
const VIEWPORT_PROPERTIES = new Set<unknown>([
  'cropLeft',
  'cropTop',
  'cropRight',
  'cropBottom',
  'cropOffsetX',
  'cropOffsetY',
  'zoomX',
  'zoomY',
])
const TRACK_FIELDS = new Set(['property', 'keyframes', 'inOutOfRange', 'outOutOfRange'])
const KEY_FIELDS = new Set(['time', 'value', 'easing', 'space', 'relativeProperty'])

/** One stored track as poses over time; nothing when it has no keys or no place. Throws on a fault. */
export function readChannel(
  track: SavedRecord,
  clip: RestingClip,
  path: string,
  report: ReportIssue,
): Channel | undefined {
  const { property, keyframes } = track
  reportUnknownFields(track, TRACK_FIELDS, path, 'property animation', report)
  if (!Array.isArray(keyframes)) throw new Error('Missing animation keys')
  // This comes before the property is looked up, so an empty track is dropped without an error
  // even when its property is unknown.
  if (keyframes.length === 0) return undefined
  if (VIEWPORT_PROPERTIES.has(property)) {
    const message = `Generic ${property} animation masks the output box; not representable as source framing; track omitted`
    report({ code: 'generic-viewport-animation', path, message, details: { property } })
    return undefined
  }
  const known = PROPERTIES.get(property)
  if (!known) throw new Error(`Unknown animation property ${property}`)
  // A `localPositionX` track on a clip whose keyframes animate `rotation` gives the overlap
  // `['rotation']`. That is only reported; the track is still converted.
  const overlap = known.reads.filter((read) => clip.keyframed.has(read))
  if (overlap.length > 0) {
    const message = `MAIN generic ${property} reads the previous PropertyAnimator base (${overlap.join(', ')}); native evaluation uses fresh authored state`
    report({
      code: 'stateful-mixed-property-motion',
      path,
      message,
      details: { property, overlap },
    })
  }
  expectRepresentable(property, known, clip)
  const keys = keyframes.map((stored) => {
    const { time, value, easing } = readKey(recordOrEmpty(stored), property)
    return { time, pose: poseOf(known, value, clip), easing }
  })
  // The sort works on the new array from `map`, so the stored keyframes keep their order. Keys
  // with equal times stay in stored order, as the sort is stable.
  return {
    keys: keys.sort((one, other) => one.time - other.time),
    holdsBefore: track.inOutOfRange === 'extend',
    holdsAfter: track.outOutOfRange === 'extend',
  }
}

/** Whole turns leave a clip upright, and so does what turning it there and back left over. */
function isUpright({ rotation }: RestingClip): boolean {
  // Half the angle makes a full turn pass and a half turn fail: 2π gives sin π, which is about 0,
  // while π gives sin(π/2) = 1. The tolerance absorbs rounding.
  return Math.abs(Math.sin(rotation / 2)) < 1e-6
}

function expectRepresentable(property: unknown, { field, isLocal }: Property, clip: RestingClip) {
  if (isLocal && !isUpright(clip)) {
    const message = `Generic ${property} moves along the rotated axes of a rotated clip`
    throw new UnrepresentableMotion('local-position-rotated', message)
  }
  if (field === 'opacity' && clip.opacity !== 1) {
    const message =
      'Generic alpha multiplies a clip opacity other than 1; a decided opacity pose blends toward its value instead'
    throw new UnrepresentableMotion('opacity-multiplier', message)
  }
  // Local positions on a rotated clip have already been refused above, so this catches plain
  // `positionX` and `positionY`.
  if (clip.isText && (field === 'x' || field === 'y') && !isUpright(clip)) {
    const message = 'Generic text motion in canvas pixels on a rotated text'
    throw new UnrepresentableMotion('text-rotated', message)
  }
}

function readKey(key: SavedRecord, property: unknown) {
  const uses = (reason: string) =>
    new UnrepresentableMotion(
      reason,
      `Generic ${property} animation uses ${reason.replace('-', ' ')}`,
    )
  const [unknownField] = fieldsOutside(KEY_FIELDS, key)
  if (unknownField !== undefined)
    throw new Error(`Unrecognized animation key field ${unknownField}`)
  const { time, value, space = 0, easing: name = 'linearIn' } = key
  // Tested before the number check, so that a string value is refused as unrepresentable and not
  // as an invalid key.
  if (typeof value === 'string') throw uses('literal-value')
  // `Number.isFinite` does not coerce, so null, a missing value and a time stored as a string all
  // fail here.
  if (!Number.isFinite(value) || !Number.isFinite(time)) {
    throw new Error(`Invalid key for animation property ${property}`)
  }
  if (space !== 0) throw uses('relative-space')
  // `cubicInOut` gives the base `cubic` and the side `InOut`. A name that does not match leaves
  // the base undefined, which `easingOf` answers with undefined, and the key throws below.
  const [, base, side] = /^([a-z]+)(In|Out|InOut)$/.exec(String(name)) ?? []
  if (base === 'exponential') throw uses('exponential-easing')
  const easing = easingOf(base, side === 'In' ? 'in' : side === 'Out' ? 'out' : 'inOut')
  if (!easing) throw new Error(`Unknown SDK easing ${name}`)
  return { time: Number(time), value: Number(value), easing }
}

function easingOf(base: string | undefined, direction: 'in' | 'out' | 'inOut'): Easing | undefined {
  // The power is one less than the degree in the name, so `cubic` becomes 2.
  return new Map<unknown, Easing>([
    ['linear', 'linear'],
    ['quadratic', { curve: 'power', power: 1, direction }],
    ['cubic', { curve: 'power', power: 2, direction }],
    ['quartic', { curve: 'power', power: 3, direction }],
    ['quintic', { curve: 'power', power: 4, direction }],
    ['sinusoidal', { curve: 'sine', direction }],
    ['circular', { curve: 'circ', direction }],
    ['bounce', { curve: 'bounce', direction }],
    ['elastic', { curve: 'elastic', direction, amplitude: 1, period: 0.4 }],
    ['back', { curve: 'back', direction, overshoot: direction === 'inOut' ? 2.5949095 : 1.70158 }],
  ]).get(base)
}

function poseOf({ field }: Property, value: number, clip: RestingClip): Pose {
  if (field === 'x' || field === 'y' || field === 'rotation') {
    // Position and rotation become offsets from the clip: with a resting x of 100, a value of 130
    // gives 30. Rotation also goes from radians to degrees.
    const offset = value - clip[field]
    if (offset === 0) return {}
    return { [field]: field === 'rotation' ? (offset * 180) / Math.PI : offset }
  }
  // Scale and opacity are taken as they are and rest at 1. For opacity this holds because
  // `expectRepresentable` has refused clips with another opacity.
  return value === 1 ? {} : { [field]: value }
}
