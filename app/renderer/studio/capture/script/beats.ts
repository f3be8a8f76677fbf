/**
 * Defines the beats a script is made of and cuts plain text into them. The first sentence becomes
 * the hook, the last the call to action, and what is left between them becomes points.
 */
export const BEAT_KINDS = ['hook', 'setup', 'point', 'payoff', 'cta'] as const
export const BEAT_DIRECTIONS = ['pause', 'lean_in', 'count_fingers', 'point_up'] as const

export type ScriptBeat = {
  id: string
  kind: (typeof BEAT_KINDS)[number]
  text: string
  direction?: (typeof BEAT_DIRECTIONS)[number]
  /** A word of the text to stress. */
  emphasis?: string
  /** What a cut-away picture should show. */
  showThing?: string
}

export type ProposalScript = {
  formatId: string
  beats: ScriptBeat[]
  scriptId?: string
  /** The two-letter language it was written in. */
  locale?: string
}

// "1.Open" begins with a marker, "1.5 litres" with a number.
const LIST_MARKER = /^\s*(?:\d+[.)](?!\d)|[-•*])\s*/
const SENTENCE_BREAK = /(?<=[.!?…])\s+/

export function splitScriptIntoBeats(text: string, formatId = 'step_by_step'): ProposalScript {
  const lines = text
    .split(/[\r\n]+/)
    .map((line) => line.replace(LIST_MARKER, '').trim())
    .filter(Boolean)
    .map((line) => line.split(SENTENCE_BREAK))
  // Several lines give one point per line; a single line is split further, so that each sentence
  // stands alone.
  const groups = lines.length > 1 ? lines : lines.flat().map((sentence) => [sentence])
  // The hook is taken out before the call to action, so a lone sentence becomes a hook only. Both
  // calls shorten the groups in place, which can leave empty ones to drop before the points are
  // numbered.
  const hook = groups[0]?.shift()
  const callToAction = groups.at(-1)?.pop()

  const beats = groups
    .filter((sentences) => sentences.length > 0)
    .map((sentences, index): ScriptBeat => ({
      id: `point_${index + 1}`,
      kind: 'point',
      text: sentences.join(' '),
    }))
  if (hook) beats.unshift({ id: 'hook', kind: 'hook', text: hook })
  if (callToAction) beats.push({ id: 'cta', kind: 'cta', text: callToAction })
  return { formatId, beats }
}

export function pointsOf({ beats }: ProposalScript): ScriptBeat[] {
  return beats.filter(({ kind }) => kind === 'point')
}
