/*
 * Works out what a text's animations and spacing reveals become when a preset is put on or a phase
 * is taken away. A preset's animators are filled up with defaults and sent through the text
 * importer as a throwaway record carrying the text's id, words and duration. Only the animations
 * and spacing reveals of the result are used, merged with what the text keeps from other phases.
 * The functions return new values and leave the text they are given unchanged.
 */
import {
  type Composition,
  type TextAnimation,
  type TextClip,
  ticksToSeconds,
  timedAnimationsOfPhase,
  type TimedTextAnimation,
} from '@kavrix/editor-document'
import type { LegacyTextAnimator } from '@kavrix/project-import'

import { importTextPreset } from './text-presets.ts'

export type TextPhase = TimedTextAnimation['phase']

type SpacingReveals = TextClip['text']['spacingReveal']

/** As the service sends it: the importer checks every field. */
type PresetData = Pick<LegacyTextAnimator, 'anchorGrouping' | 'groupingAlignment'> & {
  animators?: LegacyTextAnimator[]
  letterSpacingAnimation?: unknown
  lineHeightAnimation?: unknown
}

export type TextAnimationPreset = {
  id: string
  name: string
  category: TextPhase
  data: PresetData
  videoPreviewUrl?: string
  thumbnailPreviewUrl?: string
}

const easingOf = (outTime: number, inTime: number) => ({
  handleOut: { time: outTime, value: 0 },
  handleIn: { time: inTime, value: 1 },
})

/**
 * Durations are in seconds. An animator whose phase is absent or unknown gets the defaults of
 * `in`.
 */
const PHASE_DEFAULTS = {
  in: { duration: 1, stagger: 0.5, timeEasing: easingOf(0.25, 0.6) },
  out: { duration: 0.5, stagger: 0.5, timeEasing: easingOf(0.4, 0.75) },
  loop: { duration: 1.5, loopStagger: 0, loopMirror: true },
}

const DEFAULT_SELECTOR = {
  basedOn: 'chars',
  start: 0,
  end: 100,
  offset: 0,
  feather: 25,
  shape: 'smooth',
  easeHigh: 100,
  easeLow: 0,
  mode: 'add',
  amount: 100,
  randomizeOrder: false,
  randomSeed: 0,
  easing: easingOf(0.42, 0.58),
} as const

/**
 * Later spreads win, so an animator's own values beat the defaults: an `out` animator with a
 * duration of 0.3 keeps it and takes the stagger of 0.5. Fields that are present but undefined are
 * filtered out first, or they would blank a default.
 */
function textAnimationFromPreset(
  { selector, ...fields }: LegacyTextAnimator,
  id: string,
  { anchorGrouping, groupingAlignment }: PresetData,
): LegacyTextAnimator {
  const { phase } = fields
  const record: LegacyTextAnimator = {
    id,
    enabled: true,
    ...PHASE_DEFAULTS[phase === 'out' || phase === 'loop' ? phase : 'in'],
    ...Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)),
    properties: { ...fields.properties },
    selector: { ...DEFAULT_SELECTOR, ...selector },
  }
  // The preset's grouping is only for animators without one of their own. The alignment is spread
  // before the record, so that an animator's own alignment still wins.
  if (!anchorGrouping || record.anchorGrouping) return record
  return { ...(groupingAlignment && { groupingAlignment }), ...record, anchorGrouping }
}

/** What a text's animations become when the preset takes the place of its phases. */
export function presetTextAnimations(
  project: Composition,
  text: TextClip,
  { id, data }: Pick<TextAnimationPreset, 'id' | 'data'>,
) {
  const { animators = [], letterSpacingAnimation, lineHeightAnimation } = data
  // Each phase is listed once, and an animator without a phase adds none. This list decides which
  // of the text's present animations give way.
  const phases = [...new Set(animators.flatMap(({ phase }) => phase ?? []))]
  const imported = importTextPreset(project, {
    id: text.id,
    text: text.text.value,
    duration: ticksToSeconds(text.durationTicks),
    style: { position: [0, 0], scale: [1, 1] },
    textAnimators: animators.map((animator) =>
      textAnimationFromPreset(animator, `ta_${crypto.randomUUID()}`, data),
    ),
    sourcePresetIds: Object.fromEntries(phases.map((phase) => [phase, id])),
    letterSpacingAnimation,
    lineHeightAnimation,
  })
  return {
    animations: [...textAnimationsWithout(text, phases), ...(imported.animations ?? [])],
    spacingReveal: spacingRevealFor(text, phases, imported.text.spacingReveal),
    phases,
  }
}

/** What a text keeps when one phase is taken away. */
export function textAnimationsOf(text: TextClip, phase: TextPhase) {
  return {
    animations: textAnimationsWithout(text, [phase]),
    spacingReveal: spacingRevealFor(text, [phase], undefined),
  }
}

/**
 * Matches by object identity, not by id, so it relies on timedAnimationsOfPhase returning the very
 * objects that the text holds.
 */
function textAnimationsWithout(text: TextClip, phases: readonly TextPhase[]): TextAnimation[] {
  const gone = new Set<TextAnimation>(phases.flatMap((each) => timedAnimationsOfPhase(text, each)))
  return (text.animations ?? []).filter((animation) => !gone.has(animation))
}

/**
 * For each phase given, the imported amount takes over, or the old one goes if there is none;
 * phases not given keep theirs. A text with letterSpacing.in at 0.4 keeps it through an `out`
 * preset and loses it when `in` is removed.
 */
function spacingRevealFor(
  { text }: TextClip,
  phases: readonly TextPhase[],
  imported: SpacingReveals,
): SpacingReveals {
  const reveals: NonNullable<SpacingReveals> = {}
  for (const property of ['letterSpacing', 'lineHeight'] as const) {
    // A copy, because amounts are deleted from it below.
    const reveal = { ...text.spacingReveal?.[property] }
    for (const phase of phases) {
      if (phase === 'loop') continue
      const amount = imported?.[property]?.[phase]
      if (amount === undefined) delete reveal[phase]
      else reveal[phase] = amount
    }
    if (reveal.in !== undefined || reveal.out !== undefined) reveals[property] = reveal
  }
  // No reveals at all is undefined rather than an empty object, so a text that has lost its last
  // one has no leftover value.
  return Object.keys(reveals).length > 0 ? reveals : undefined
}
