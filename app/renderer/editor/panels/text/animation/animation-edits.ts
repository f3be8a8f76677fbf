/*
 * Builds the project edits behind the text animation picker and works out which stretch to play
 * afterwards. Edits take a text id and look the clip up in the project they are given, so they do
 * not depend on the clip a component last rendered. Lengths are kept in ticks, while limits and
 * displayed values go through seconds rounded to tenths.
 */
import {
  type Composition,
  compositionDurationTicks,
  phaseAnimationLength,
  type ProjectEdit,
  retimeTextAnimation,
  secondsToTicks,
  setTextAnimations,
  type TextClip,
  textClipById,
  type Tick,
  ticksToSeconds,
  timedAnimationsOfPhase,
} from '@kavrix/editor-document'

import { editOf } from '../../../host/index.ts'
import {
  presetTextAnimations,
  type TextAnimationPreset,
  textAnimationsOf,
  type TextPhase,
} from '../presets/index.ts'

export const textAnimationStepSeconds = 0.1

const PREVIEW_LEAD_SECONDS = 0.3
const LOOP_PREVIEW_SECONDS = 2

/**
 * Rounds to the slider's step: 1.26 seconds reads 1.3.
 */
export const roundedSecondsOf = (ticks: Tick): number => Math.round(ticksToSeconds(ticks) * 10) / 10

/**
 * The floor of one step keeps the limit above zero: a clip of 0.04 seconds would round to 0 and
 * gets 0.1.
 */
export function maxTextAnimationTicks({ durationTicks }: TextClip): Tick {
  return secondsToTicks(Math.max(textAnimationStepSeconds, roundedSecondsOf(durationTicks)))
}

/**
 * The last animation of the phase decides; undefined means the phase has none.
 */
export function presetInForce(text: TextClip, phase: TextPhase): string | undefined {
  return timedAnimationsOfPhase(text, phase).at(-1)?.presetId
}

export function removePhaseEdit(textId: string, phase: TextPhase): ProjectEdit {
  return editOf((project) => {
    const { animations, spacingReveal } = textAnimationsOf(textClipById(project, textId), phase)
    return setTextAnimations(project, textId, animations, spacingReveal)
  })
}

export function applyPresetEdit(
  textId: string,
  preset: Pick<TextAnimationPreset, 'id' | 'data'>,
): ProjectEdit {
  return editOf((project) => {
    const text = textClipById(project, textId)
    const { animations, spacingReveal, phases } = presetTextAnimations(project, text, preset)
    const limit = maxTextAnimationTicks(text)
    // Phases within the limit keep the preset's own length. The new animations are set first, as
    // the starting value, because retiming works on what the project already holds.
    return phases
      .filter((phase) => phaseAnimationLength({ animations }, phase) > limit)
      .reduce(
        (animated, phase) => retimeTextAnimation(animated, textId, phase, limit),
        setTextAnimations(project, textId, animations, spacingReveal),
      )
  })
}

/** The stretch of the video, in seconds, in which a phase can be seen. */
export function animationPreviewWindow(
  project: Composition,
  text: TextClip,
  phase: TextPhase,
): { start: number; end: number } | undefined {
  // For a text from 2 to 7 seconds with intro and outro of 1 second each, 'in' gives 2 to 3.3,
  // 'out' 5.7 to 7 and 'loop' 3.3 to 5.3.
  const start = ticksToSeconds(text.startTicks)
  const end = ticksToSeconds(
    Math.min(compositionDurationTicks(project), text.startTicks + text.durationTicks),
  )
  const has = (each: TextPhase) => timedAnimationsOfPhase(text, each).length > 0
  const withLead = (each: TextPhase) =>
    has(each) ? ticksToSeconds(phaseAnimationLength(text, each)) + PREVIEW_LEAD_SECONDS : 0
  // The second test covers a text that starts at or after the end of the video.
  if (!has(phase) || end <= start) return undefined
  const introEnd = Math.min(end, start + withLead('in'))
  if (phase === 'in') return { start, end: introEnd }
  if (phase === 'out') return { start: Math.max(start, end - withLead('out')), end }
  return { start: introEnd, end: Math.min(end, introEnd + LOOP_PREVIEW_SECONDS) }
}
