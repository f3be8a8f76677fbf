import { KeyframeTrack } from '../keyframes/index.ts'
import { obeys, type RuleIssue, z } from '../schema.ts'
import { deepEqual } from '../structure.ts'
import { TextRunStyle, TextStyle } from './text-style.ts'

/** Positions count UTF-16 code units; the end is exclusive. */
export const TextRun = z.object({
  start: z.int().nonnegative(),
  end: z.int().min(1),
  style: TextRunStyle,
})
export type TextRun = z.infer<typeof TextRun>

export const SpacingReveal = z.object({
  in: z.number().optional(),
  out: z.number().optional(),
  base: z.number().optional(),
})
export type SpacingReveal = z.infer<typeof SpacingReveal>

const track = KeyframeTrack.optional()

const textFields = z.object({
  value: z.string(),
  renderMode: z.enum(['char', 'word']).optional(),
  style: TextStyle,
  runs: z.array(TextRun),
  spacingReveal: z
    .object({ letterSpacing: SpacingReveal.optional(), lineHeight: SpacingReveal.optional() })
    .optional(),
  animation: z
    .object({
      renderScale: track,
      fontSize: track,
      letterSpacing: track,
      lineHeight: track,
      'stroke.width': track,
      'shadow.distance': track,
      'shadow.blur': track,
      'shadow.opacity': track,
      'shadow.angle': track,
      'wrap.width': track,
      boxRadius: track,
      boxPaddingX: track,
      boxPaddingY: track,
    })
    .optional(),
})
export type TextDefinition = z.infer<typeof textFields>

/** What is wrong with the runs and tracks of a text whose fields are sound. */
export function* validateTextRuns(text: TextDefinition): Generator<RuleIssue> {
  yield* runIssues(text)
  yield* trackIssues(text)
  const boxes = text.style.backgrounds?.filter(({ look }) => look.kind === 'box') ?? []
  if (boxes.some(({ around }) => around !== 'block')) {
    yield { path: ['style', 'backgrounds'], message: "A text clip's box surrounds the whole text" }
  }
}

function* runIssues({ value, runs }: TextDefinition): Generator<RuleIssue> {
  const covers =
    value === '' ? runs.length === 0 : runs[0]?.start === 0 && runs.at(-1)!.end === value.length
  if (!covers) {
    yield {
      path: ['runs'],
      message: 'Runs must cover the entire UTF-16 string; empty text has no runs',
    }
  }
  for (const [index, { start, end, style }] of runs.entries()) {
    const previous = runs[index - 1]
    if (end <= start || end > value.length || (previous && start !== previous.end)) {
      yield { path: ['runs', index], message: 'Runs must be nonempty, ordered and contiguous' }
    }
    if (previous && deepEqual(style, previous.style)) {
      yield { path: ['runs', index], message: 'Adjacent equal runs must be merged' }
    }
  }
}

/** The style group that a track changes a part of, when it changes one. */
export function trackedStyleGroup(track: string): 'stroke' | 'shadow' | 'wrap' | undefined {
  const group = track.split('.')[0]
  return group === 'stroke' || group === 'shadow' || group === 'wrap' ? group : undefined
}

function* trackIssues({ animation = {}, style, runs }: TextDefinition): Generator<RuleIssue> {
  for (const [key, keys] of Object.entries(animation)) {
    const group = keys && trackedStyleGroup(key)
    if (!group) continue
    const everywhere =
      style[group] && (group === 'wrap' || runs.every((run) => run.style[group] !== undefined))
    if (everywhere) continue
    const place = group === 'wrap' ? 'the text' : 'the text and every run'
    yield { path: ['animation', key], message: `A ${key} track needs a ${group} on ${place}` }
  }
}

export const TextDefinition = textFields.superRefine(obeys(validateTextRuns))
