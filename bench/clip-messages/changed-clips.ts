/*
 * Works out what a conversation's wishes make of a clip that already exists: it is replaced, kept
 * or changed. For a change it picks the film's lines that the new clip should show, has a result
 * built from them and describes the difference to the old clip.
 */
import type { PlannedClip } from '../../packages/local-service/src/runs/brief.ts'
import type { Chat } from './chat.ts'
import type { Clip } from './clip.ts'
import type { Film, Line } from './film.ts'
import type { WantedClip } from './notation.ts'
import { type Entry, lastingOf, resultShowing } from './result.ts'
import { isAsItIs } from './sources.ts'

const SHARE_OF_SHORTER = 0.6

/**
 * Named lines win over a length. `>` takes the whole story, another length the first 60 percent of
 * the lines shown, rounded up: 4 lines leave 3.
 */
function linesFor({ lines, length }: WantedClip, clip: Clip, film: Film): Line[] {
  if (lines) return film.lines.filter(({ number }) => lines.includes(number))
  if (length === '>') return film.lines.filter(({ story }) => story === clip.story)
  const shown = film.lines.filter(({ number }) => clip.lines.includes(number))
  return length ? shown.slice(0, Math.ceil(shown.length * SHARE_OF_SHORTER)) : shown
}

function changedEntry(want: WantedClip, clip: Clip, chat: Chat): Entry {
  const { projectId } = clip
  const aspect = want.aspect!
  const result = resultShowing(linesFor(want, clip, chat.film), { aspect, projectId }, chat)
  const parts = result.parts.map(({ startMs, endMs }) => ({ startMs, endMs }))
  // Named lines fix the exact parts to cut, while otherwise only a duration is given.
  const changes: Partial<PlannedClip> = want.lines
    ? { cut: { parts, told: 'cut' } }
    : { lasting: lastingOf(want, result), isAsLong: !want.length }
  return { clip: { projectId, becomes: 'changed', aspect, ...changes }, result }
}

/** What becomes of a clip that is there, where all these are made of it */
export function entriesOf(clip: Clip, wanted: WantedClip[], chat: Chat): Entry[] {
  const { projectId } = clip
  if (wanted.length === 0) return [{ clip: { projectId, becomes: 'replaced' } }]
  const changed = wanted.filter((want) => !isAsItIs(want, clip))
  if (changed.length === 0) return [{ clip: { projectId, becomes: 'kept' } }]
  // Of three wishes, one may match the clip as it is: the other two become changes beside it.
  const isBeside = changed.length < wanted.length
  return changed.map((want) => {
    const entry = changedEntry(want, clip, chat)
    return { ...entry, clip: { ...entry.clip, isBeside } }
  })
}
