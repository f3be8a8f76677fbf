import { findClip } from '../../evaluation/index.ts'
import type { Composition, TextClip } from '../../items/index.ts'
import {
  fittedHeadline,
  HEADLINE_REFS,
  mergeEqualRuns,
  type TextDefinition,
  type TextRun,
  type TextRunStyle,
  type TextStyle,
  trackedStyleGroup,
} from '../../text/index.ts'
import { replaceClip, updateClip } from '../map-items.ts'
import { type FieldsOf, mergeFields } from '../merge-fields.ts'

const RUN_FIELDS = [
  'fill',
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'textDecoration',
  'letterSpacing',
  'stroke',
  'shadow',
  'glow',
] as const satisfies (keyof TextRunStyle)[]

type RunField = (typeof RUN_FIELDS)[number]

export function textClipById(project: Composition, clipId: string): TextClip {
  const clip = findClip(project, clipId)
  if (!clip) throw new Error(`Missing clip ${clipId}`)
  if (clip.kind !== 'text') throw new Error(`A ${clip.kind} clip has no text`)
  return clip
}

export type TextStyleChange = {
  /** A field without a value is removed. */
  style: FieldsOf<TextStyle>
  /** In UTF-16 code units; the whole text when absent. */
  range?: { start: number; end: number }
}

/** Changes the style of a text; what a part of a text cannot have goes to the whole. */
export function setTextStyle(
  project: Composition,
  clipId: string,
  { style, range }: TextStyleChange,
): Composition {
  const clip = textClipById(project, clipId)
  const { text } = clip
  const isInside = !range || (0 <= range.start && range.start < range.end)
  if (!isInside || (range && range.end > text.value.length)) {
    throw new Error(`Range ${range!.start}–${range!.end} is not inside the text`)
  }
  const { runFields, blockFields } = divideFields(style)
  const pieces = range ? splitRuns(splitRuns(text.runs, range.start), range.end) : text.runs
  const runs = pieces.map((run) =>
    !range || (range.start <= run.start && run.end <= range.end)
      ? { ...run, style: mergeFields(run.style, runFields) }
      : run,
  )
  const changed = { ...text, style: mergeFields(text.style, range ? blockFields : style), runs }
  return replaceClip(project, clipId, { ...clip, text: settleText(changed) })
}

/** What every run has for itself, and what only the whole text can have. */
function divideFields(style: FieldsOf<TextStyle>): {
  runFields: FieldsOf<Pick<TextStyle, RunField>>
  blockFields: FieldsOf<Omit<TextStyle, RunField>>
} {
  const entries = Object.entries(style)
  const isRunField = ([field]: [string, unknown]) =>
    (RUN_FIELDS as readonly string[]).includes(field)
  return {
    runFields: Object.fromEntries(entries.filter(isRunField)),
    blockFields: Object.fromEntries(entries.filter((entry) => !isRunField(entry))),
  }
}

function splitRuns(runs: readonly TextRun[], at: number): TextRun[] {
  return runs.flatMap((run) =>
    run.start < at && at < run.end
      ? [
          { ...run, end: at },
          { ...run, start: at },
        ]
      : [run],
  )
}

/**
 * Changes what a text says; every character that stays keeps its style. The letters of a headline
 * become as small as its length asks for.
 */
export function setItemText(project: Composition, clipId: string, value: string): Composition {
  return updateClip(project, clipId, (clip) => {
    if (clip.kind !== 'text') throw new Error(`A ${clip.kind} clip has no text`)
    const { text } = clip
    const { prefix, suffix } = unchangedEnds(text.value, value)
    const moved = value.length - text.value.length
    const neighbour = Math.max(0, prefix - 1)
    const style = text.runs.find((run) => run.start <= neighbour && neighbour < run.end)?.style
    const pieces = [
      ...cutRuns(text.runs, 0, prefix),
      { start: prefix, end: value.length - suffix, style: style ?? {} },
      ...cutRuns(text.runs, text.value.length - suffix, text.value.length).map((run) => ({
        ...run,
        start: run.start + moved,
        end: run.end + moved,
      })),
    ]
    const runs = pieces.filter((run) => run.start < run.end)
    const said = settleText({ ...text, value, runs })
    const isHeadline = HEADLINE_REFS.some((ref) => ref.clipId === clipId)
    return { ...clip, text: isHeadline ? fittedHeadline(said, project.display, text) : said }
  })
}

function cutRuns(runs: readonly TextRun[], from: number, to: number): TextRun[] {
  return runs.map((run) => ({
    ...run,
    start: Math.max(run.start, from),
    end: Math.min(run.end, to),
  }))
}

const HIGH_SURROGATE = /[\uD800-\uDBFF]/
const LOW_SURROGATE = /[\uDC00-\uDFFF]/

/** The lengths of the common start and end, neither of which may cut a character in two. */
function unchangedEnds(before: string, after: string): { prefix: number; suffix: number } {
  const shorter = Math.min(before.length, after.length)
  let prefix = 0
  while (prefix < shorter && before[prefix] === after[prefix]) prefix++
  if (prefix > 0 && HIGH_SURROGATE.test(before[prefix - 1]!)) prefix--
  let suffix = 0
  while (suffix < shorter - prefix && before.at(-1 - suffix) === after.at(-1 - suffix)) suffix++
  if (suffix > 0 && LOW_SURROGATE.test(before.at(-suffix)!)) suffix--
  return { prefix, suffix }
}

/**
 * A text that its animation tracks still fit. They need their part of the style on every run, so a
 * run without one gets that of the whole text, with which it is drawn anyway.
 */
function settleText(text: TextDefinition): TextDefinition {
  const { animation, style } = text
  if (!animation) return { ...text, runs: mergeEqualRuns(text.runs) }
  const shared: TextRunStyle = {}
  const homeless: FieldsOf<typeof animation> = {}
  for (const key of Object.keys(animation) as (keyof typeof animation)[]) {
    const group = trackedStyleGroup(key)
    if (group && !style[group]) homeless[key] = undefined
    else if (group === 'stroke') shared.stroke = style.stroke
    else if (group === 'shadow') shared.shadow = style.shadow
  }
  const runs = text.runs.map((run) => ({ ...run, style: { ...shared, ...run.style } }))
  return { ...text, animation: mergeFields(animation, homeless), runs: mergeEqualRuns(runs) }
}
