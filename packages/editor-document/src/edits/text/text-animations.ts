/*
 * Sets, queries and stretches the animations of a text clip. The queries build on each other: the
 * timed animations of a phase, then those not disabled, then the longest delay plus span among
 * them. retimeTextAnimation uses that length as the base of one common factor, so animations in a
 * phase keep their proportions apart from rounding and a minimum span.
 */
import type { TextAnimation, TimedTextAnimation } from '../../animation/index.ts'
import type { Composition, TextClip } from '../../items/index.ts'
import type { TextDefinition } from '../../text/index.ts'
import { TICKS_PER_SECOND, type Tick } from '../../time.ts'
import { replaceClip } from '../map-items.ts'
import { mergeFields } from '../merge-fields.ts'
import { textClipById } from './edit-text.ts'

type Phase = TimedTextAnimation['phase']
type IdentifiedAnimation = TimedTextAnimation & { id: string }

const RETIMING_GRID_TICKS = TICKS_PER_SECOND / 100
const SHORTEST_SPAN_TICKS = TICKS_PER_SECOND / 10

export function setTextAnimations(
  project: Composition,
  clipId: string,
  animations: readonly TextAnimation[],
  spacingReveal?: TextDefinition['spacingReveal'],
): Composition {
  const clip = textClipById(project, clipId)
  // Fields given as undefined are removed, so leaving out spacingReveal clears the earlier one.
  const text = mergeFields(clip.text, { renderMode: undefined, spacingReveal })
  // An empty list removes the field instead of storing an empty array.
  const list = animations.length > 0 ? [...animations] : undefined
  return replaceClip(project, clipId, mergeFields(clip, { text, animations: list }))
}

export function timedAnimationsOfPhase(
  { animations = [] }: Pick<TextClip, 'animations'>,
  phase: Phase,
): IdentifiedAnimation[] {
  // Timed animations without an id are left out, and so neither count towards a phase's length nor
  // get stretched.
  return animations.filter(
    (animation): animation is IdentifiedAnimation =>
      animation.kind === 'timed' && animation.phase === phase && animation.id !== undefined,
  )
}

export function enabledAnimationsOfPhase(
  clip: Pick<TextClip, 'animations'>,
  phase: Phase,
): IdentifiedAnimation[] {
  return timedAnimationsOfPhase(clip, phase).filter((animation) => !animation.disabled)
}

export function animationSpanTicks(animation: TimedTextAnimation): Tick {
  return animation.phase === 'loop' ? animation.periodTicks : animation.durationTicks
}

/**
 * Animations run side by side, so the longest end counts, not the sum; a phase without enabled
 * animations gives 0.
 */
export function phaseAnimationLength(clip: Pick<TextClip, 'animations'>, phase: Phase): Tick {
  return enabledAnimationsOfPhase(clip, phase).reduce(
    (longest, animation) =>
      Math.max(longest, (animation.delayTicks ?? 0) + animationSpanTicks(animation)),
    0,
  )
}

/** Stretches the animations of a phase so that together they last a new time. */
export function retimeTextAnimation(
  project: Composition,
  clipId: string,
  phase: Phase,
  lengthTicks: Tick,
): Composition {
  const clip = textClipById(project, clipId)
  // Holds the clip's own animation objects, since filtering does not copy them; the map below
  // finds them by identity. A non-empty set also proves that clip.animations exists.
  const active = new Set<TextAnimation>(enabledAnimationsOfPhase(clip, phase))
  if (active.size === 0) throw new Error(`Text ${clipId} has no ${phase} animation`)
  const currentTicks = phaseAnimationLength(clip, phase)
  const animations = clip.animations!.map((animation) =>
    animation.kind === 'timed' && active.has(animation)
      ? retime(animation, currentTicks, lengthTicks)
      : animation,
  )
  return replaceClip(project, clipId, { ...clip, animations })
}

function retime(
  animation: TimedTextAnimation,
  currentTicks: Tick,
  lengthTicks: Tick,
): TimedTextAnimation {
  // With no length to scale from, the factor stays 1 and the span below becomes lengthTicks
  // itself, without grid or minimum.
  const factor = currentTicks === 0 ? 1 : lengthTicks / currentTicks
  const scaled = (ticks: Tick) =>
    Math.round((ticks * factor) / RETIMING_GRID_TICKS) * RETIMING_GRID_TICKS
  const oldSpan = animationSpanTicks(animation)
  // Going from 0.8 s to 0.2 s, a span of 0.2 s scales to 0.05 s and is raised to 0.1 s.
  const span = currentTicks === 0 ? lengthTicks : Math.max(SHORTEST_SPAN_TICKS, scaled(oldSpan))
  const delayTicks = scaled(animation.delayTicks ?? 0)
  // Steps follow the final span rather than the factor, so they stay inside it after rounding: in
  // that example a step at 0.1 s lands at 0.05 s. A zero old span would divide by zero, so its
  // steps stay put. A delay that scales to 0 keeps its field.
  const changed = {
    ...(animation.delayTicks || delayTicks > 0 ? { delayTicks } : {}),
    steps: animation.steps.map((step) => ({
      ...step,
      atTicks:
        oldSpan === 0 ? step.atTicks : Math.min(span, Math.round((step.atTicks * span) / oldSpan)),
    })),
  }
  return animation.phase === 'loop'
    ? { ...animation, ...changed, periodTicks: span }
    : { ...animation, ...changed, durationTicks: span }
}
