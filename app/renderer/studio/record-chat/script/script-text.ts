import type { ProposalScript, ScriptBeat } from '../../capture/script/index.ts'

export const EMPTY_RECORDER_SCRIPT: ProposalScript = { formatId: 'quick_fix', beats: [] }

const textsOf = (script: ProposalScript | null) => script?.beats.map(({ text }) => text) ?? []

/** The text that a person edits: a paragraph for each beat. */
export const scriptTextOf = (script: ProposalScript | null) => textsOf(script).join('\n\n')

export const scriptLinesOf = (script: ProposalScript | null) => textsOf(script).join('\n').trim()

/** Each paragraph takes the place of the beat at its position. */
export function scriptFromText(
  edited: string,
  previous: ProposalScript | null,
): ProposalScript | null {
  const beats = edited
    .split(/\n\s*\n/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean)
    .map((text, index): ScriptBeat => ({
      ...(previous?.beats[index] ?? { id: crypto.randomUUID(), kind: 'point' }),
      text,
    }))
  return beats.length > 0 ? { ...(previous ?? EMPTY_RECORDER_SCRIPT), beats } : null
}

export function sanitizeScriptBeat({ emphasis, showThing, ...beat }: ScriptBeat): ScriptBeat {
  return {
    ...beat,
    ...(emphasis && beat.text.includes(emphasis) && { emphasis }),
    ...(showThing && { showThing }),
  }
}
