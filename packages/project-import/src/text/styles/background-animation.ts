/*
 * Turns the stored in, out and loop phases of a background into steps with poses. Each phase is
 * handled alone: one that would not play is skipped silently, and one that poses cannot express is
 * dropped with a report that names the reason. The helpers return either their result or such a
 * reason as a plain string, so a `typeof` check tells the two apart all the way up to
 * `convertTextBackgroundAnimation`.
 */
import {
  type BackgroundAnimation,
  type BackgroundPose,
  type Easing,
  reverseEasing,
} from '@kavrix/editor-document'
import {
  BACKGROUND_ANIMATION_EASINGS,
  legacySecondsToTicks,
  SLIDE_DIRECTIONS,
} from '@kavrix/engine/catalogue'

import type { ReportIssue } from '../../issues/index.ts'
import { recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { convertTextEasing } from '../animations/index.ts'
import type { Around } from './paint-options.ts'

const DEFAULT_EASES = new Map(Object.entries(BACKGROUND_ANIMATION_EASINGS))
const SLIDE_ORIGINS = new Map<unknown, readonly [number, number]>(Object.entries(SLIDE_DIRECTIONS))
const DIRECTED_KINDS = new Set(['slide', 'rotate', 'expand', 'wipe'])

type StoredPhase = SavedRecord & { kind: string }
/** Why no pose says what a phase does. */
type Reason = string

/** The phases of a background's animation that poses can express; nothing when none is left. */
export function convertTextBackgroundAnimation(
  animation: unknown,
  around: Around,
  backgroundKind: unknown,
  report: ReportIssue,
): BackgroundAnimation | undefined {
  const phases: BackgroundAnimation = {}
  for (const phase of ['in', 'out', 'loop'] as const) {
    const stored = recordOrEmpty(recordOrEmpty(animation)[phase])
    if (!isPlayed(stored, backgroundKind)) continue
    const { kind } = stored
    const converted =
      spreadReasonOf(stored, around) ??
      (phase === 'loop' ? loopOf(stored) : transitOf(stored, phase))
    if (typeof converted !== 'string') {
      Object.assign(phases, { [phase]: converted })
      continue
    }
    report({
      code: 'text-background-animation-unrepresentable',
      path: `animation.${phase}`,
      message: `Main's ${kind} ${phase} phase has no pose equivalent (${converted}); phase dropped`,
      details: { phase, kind, reason: converted },
    })
  }
  return Object.keys(phases).length > 0 ? phases : undefined
}

function isPlayed(stored: SavedRecord, backgroundKind: unknown): stored is StoredPhase {
  const { kind, duration } = stored
  // Only a sketch can play `draw`. On other backgrounds the phase counts as not played, so nothing
  // is reported.
  const isDrawable = kind !== 'draw' || backgroundKind === 'sketch'
  return typeof kind === 'string' && Number(duration) > 0 && isDrawable
}

/** The backgrounds of several lines or words can only all move alike. */
function spreadReasonOf({ kind, stagger, direction }: StoredPhase, around: Around) {
  // A block has a single background, so a stagger or mixed directions make no difference to it.
  if (around === 'block') return undefined
  if (Number(stagger) > 0) return 'stagger'
  return direction === 'mixed' && DIRECTED_KINDS.has(kind) ? 'mixed-direction' : undefined
}

function loopOf(stored: StoredPhase): NonNullable<BackgroundAnimation['loop']> | Reason {
  if ((stored.ease ?? 'sine.inOut') !== 'sine.inOut') return 'loop-ease'
  const pose = loopPoseOf(stored)
  if (typeof pose === 'string') return pose
  const periodTicks = legacySecondsToTicks(stored.duration)
  // One pose at half the period, mirrored, makes the way there and back. A fade with the amount
  // 0.2 reaches the opacity 0.8 halfway through. A delay of 0 becomes undefined, which leaves the
  // field unset.
  return {
    periodTicks,
    delayTicks: legacySecondsToTicks(stored.delay) || undefined,
    mirror: true,
    steps: [{ atTicks: Math.floor(periodTicks / 2), pose, easing: 'linear' }],
  }
}

function loopPoseOf({ kind, direction, amount }: StoredPhase): BackgroundPose | Reason {
  const reach = Number(amount ?? 0.06)
  if (kind === 'fade') return { opacity: 1 - reach }
  if (kind === 'scale-pop') return { scaleX: 1 + reach, scaleY: 1 + reach }
  if (kind === 'expand') return direction === 'center' ? { scaleX: 1 + reach } : 'expand-edge'
  // These kinds have no pose here. `wipe` and `draw` serve as their own reason; the rest share
  // `sine-loop`.
  return kind === 'wipe' || kind === 'draw' ? kind : 'sine-loop'
}

function transitOf(
  stored: StoredPhase,
  phase: 'in' | 'out',
): NonNullable<BackgroundAnimation['in']> | Reason {
  const pose = transitPoseOf(stored)
  if (typeof pose === 'string') return pose
  let easing: Easing
  try {
    // A stored ease wins over the default of its kind. One that cannot be converted drops only
    // this phase, through the reason below.
    easing = convertTextEasing(undefined, stored.ease ?? DEFAULT_EASES.get(stored.kind))
  } catch {
    return 'ease'
  }
  const durationTicks = legacySecondsToTicks(stored.duration)
  // The pose is the hidden or displaced state. Going in, it stands at tick 0 and leads to rest;
  // going out, it stands at the end, so the easing is reversed to mirror the entrance.
  const step =
    phase === 'in'
      ? { atTicks: 0, pose, easing }
      : { atTicks: durationTicks, pose, easing: reverseEasing(easing) }
  return {
    durationTicks,
    delayTicks: legacySecondsToTicks(stored.delay) || undefined,
    steps: [step],
  }
}

function transitPoseOf({ kind, direction, amount }: StoredPhase): BackgroundPose | Reason {
  switch (kind) {
    case 'fade':
      return { opacity: 0 }
    case 'scale-pop':
      return { scaleX: Number(amount ?? 0), scaleY: Number(amount ?? 0) }
    case 'slide': {
      // An unknown or missing direction moves as `ltr`. So does `mixed`, which gets this far only
      // on a block.
      const [x, y] = SLIDE_ORIGINS.get(direction) ?? SLIDE_DIRECTIONS.ltr
      return { x: x * Number(amount ?? 0.5), y: y * Number(amount ?? 0.5) }
    }
    case 'rotate':
      return {
        rotation: Number(amount ?? 8) * (direction === 'rtl' || direction === 'btt' ? -1 : 1),
      }
    case 'expand':
      return direction === 'center' ? { scaleX: 0 } : 'expand-edge'
    default:
      // Any other kind, such as `wipe` or `draw`, is returned as the reason why it has no pose.
      return kind
  }
}
