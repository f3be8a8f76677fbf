import type { Part } from '../choosing/index.ts'
import { type Fields, isFields, recordsOf } from '../server/fields.ts'
import { parseJson } from '../server/request.ts'
import { FRAME_TICKS, TICKS_PER_MS } from './document-time.ts'

/** Something that is said is left out before it, unless it is the first. */
export type ShownPart = Part & { isCut?: true }

type Range = { start: number; end: number }

/** Pieces of a film in its order; what was only split is one piece. */
function joinedIn(pieces: Range[]): Range[] {
  const joined: Range[] = []
  for (const piece of pieces.toSorted((one, other) => one.start - other.start)) {
    const last = joined.at(-1)
    if (last && piece.start <= last.end + FRAME_TICKS) last.end = Math.max(last.end, piece.end)
    else joined.push({ ...piece })
  }
  return joined
}

function pieceOf({ contentInTicks, durationTicks, speed = 1 }: Fields): Range {
  const start = Number(contentInTicks)
  return { start, end: start + Number(durationTicks) * Number(speed) }
}

/** What is shown of one film, in its order */
function partsOfFilm(mediaId: string, pieces: Range[], middles: number[]): ShownPart[] {
  return joinedIn(pieces).map(({ start, end }, at, all) => {
    const before = all[at - 1]
    const isCut = before && middles.some((middle) => middle >= before.end && middle < start)
    const part = { mediaId, startMs: start / TICKS_PER_MS, endMs: end / TICKS_PER_MS }
    return isCut ? { ...part, isCut } : part
  })
}

/**
 * What a document shows of each film that it is cut from, in the film's order: a teaser shows nothing that its clip
 * doesn't. Nothing where it is none of this editor.
 */
export function shownPartsOf(text: string): ShownPart[] | undefined {
  const document = parseJson(text)
  const project = isFields(document) && document.project
  const { timeline, captions } = isFields(project) ? project : {}
  if (!isFields(timeline)) return undefined
  const main = recordsOf(timeline.layers).find(({ id }) => id === timeline.mainLayerId)
  const transcripts = isFields(captions) && isFields(captions.transcripts) && captions.transcripts
  const films = Map.groupBy(recordsOf(main?.clips), ({ video }) => isFields(video) && video.assetId)
  if (films.size === 0) return undefined
  const parts = [...films].map(([mediaId, clips]) => {
    if (typeof mediaId !== 'string') return undefined
    const middles = recordsOf(transcripts && transcripts[mediaId]).map(
      ({ startTicks, endTicks }) => (Number(startTicks) + Number(endTicks)) / 2,
    )
    return partsOfFilm(mediaId, clips.map(pieceOf), middles)
  })
  return parts.includes(undefined) ? undefined : parts.flatMap((each) => each ?? [])
}
