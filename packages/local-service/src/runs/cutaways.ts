import { randomUUID } from 'node:crypto'

import { REPLIES } from '../assistant/replies.ts'
import { spokenSentencesOf, titlesOf } from '../choosing/index.ts'
import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import type { StoredMedia } from '../media/media-record.ts'
import { clipWordsOf } from '../projects/clip-words.ts'
import { onFrameGrid } from '../projects/document-time.ts'
import type { StoredProject } from '../projects/stored-project.ts'

/** One of the person's own pictures or clips, and what they say about it. */
export type Material = { media: StoredMedia; note: string | null }

/** As much of a result's document as is changed here. */
export type OpenResult = {
  project: StoredProject
  document: {
    project?: { timeline: { layers: { id: string; clips: object[] }[] } }
    media?: object[]
  }
}

/** `held` counts what its words have in common with the picture's name and note. */
type Spot = { startMs: number; endMs: number; held: number; why: string | null }
type Cutaway = { startTicks: number; durationTicks: number }

/** The clip tools look for them there, and know them by their ids. */
const ROW_ID = 'brolls'
const ID_PREFIX = 'broll-'
const LONGEST_MS = 5_000
const SHORTEST_MS = 1_200
const SILENT_STEP_MS = 6_000
/** Viewers meet the speaker and the headline first. */
const OPENING_MS = 3_000

const rowIn = ({ document }: OpenResult) =>
  document.project?.timeline.layers.find(({ id }) => id === ROW_ID)

function silentSpotsOf(durationMs: number): Spot[] {
  const count = Math.max(0, Math.ceil((durationMs - OPENING_MS) / SILENT_STEP_MS))
  return Array.from({ length: count }, (_, index) => {
    const startMs = OPENING_MS + index * SILENT_STEP_MS
    return { startMs, endMs: startMs + LONGEST_MS, held: 0, why: null }
  })
}

function spotsIn(result: OpenResult, lengthMs: number, stems: string[]): Spot[] {
  const durationMs = result.project.durationMs ?? 0
  const sentences = spokenSentencesOf(clipWordsOf(result.document), { phrase: '', stems })
  const spoken = sentences.map((sentence): Spot => {
    const why = REPLIES.cutaway.replace('{quote}', () => titlesOf([sentence])[0]!)
    const { startMs, endMs, topical } = sentence
    return { startMs, endMs, held: topical.length, why }
  })
  const taken = (rowIn(result)?.clips ?? []) as Cutaway[]
  const openingMs = Math.min(OPENING_MS, durationMs / 3)
  return (spoken.length > 0 ? spoken : silentSpotsOf(durationMs))
    .map((spot) => {
      const startMs = Math.max(spot.startMs, openingMs)
      const endMs = Math.min(spot.endMs, startMs + lengthMs, durationMs)
      return { ...spot, startMs, endMs }
    })
    .filter(({ startMs, endMs }) => {
      const [start, end] = [onFrameGrid(startMs), onFrameGrid(endMs)]
      const isFree = taken.every(
        ({ startTicks, durationTicks }) => end <= startTicks || start >= startTicks + durationTicks,
      )
      return isFree && endMs - startMs >= Math.min(SHORTEST_MS, lengthMs)
    })
}

/** What the note and the file's name tell of it. */
function stemsOf({ media, note }: Material): string[] {
  const name = (media.name ?? media.fileName).replace(/\.\w+$/, '')
  const telling = wordsIn(`${note ?? ''} ${name}`).filter(
    (word) => !isSmallWord(word.toLowerCase()),
  )
  return [...new Set(telling.map(stemOf))]
}

function lay(
  { project, document }: OpenResult,
  media: StoredMedia,
  { startMs, endMs }: Spot,
): void {
  const { width, height } = project
  const size = { width: media.width || width, height: media.height || height }
  const scale = Math.min(width / size.width, height / size.height)
  const kind = media.contentKind.toLowerCase()
  const startTicks = onFrameGrid(startMs)
  const clip = {
    kind,
    id: `${ID_PREFIX}${randomUUID()}`,
    startTicks,
    durationTicks: onFrameGrid(endMs) - startTicks,
    contentInTicks: 0,
    transform: {
      x: width / 2,
      y: height / 2,
      width: size.width * scale,
      height: size.height * scale,
    },
    ...(kind !== 'image' && { wrap: kind === 'gif' ? 'repeat' : 'clamp' }),
    [kind]: { assetId: media.mediaId },
  }
  const layers = document.project!.timeline.layers
  const row = rowIn({ project, document })
  if (row) row.clips.push(clip)
  else layers.splice(1, 0, { id: ROW_ID, clips: [clip] })
  const source = {
    type: 'media-storage',
    contentHash: media.contentHash ?? media.mediaId,
    url: `gs://${media.playback}`,
  }
  const known = (document.media ??= []) as { id: string }[]
  if (known.some(({ id }) => id === media.mediaId)) return
  known.push(Object.assign({ id: media.mediaId }, { kind, name: media.fileName, source }))
}

/** Shows it over the sentence that speaks of it, or else over one that has nothing on it yet. */
export function placeCutaway(results: OpenResult[], material: Material) {
  const { media } = material
  if (!media.playback) return undefined
  const isVideo = media.contentKind === 'VIDEO'
  const lengthMs = Math.min(LONGEST_MS, (isVideo && media.durationMs) || LONGEST_MS)
  const stems = stemsOf(material)
  const worthOf = (result: OpenResult, { held }: Spot): number =>
    held - (rowIn(result)?.clips.length ?? 0) / 100
  const [best] = results
    .flatMap((result) =>
      spotsIn(result, lengthMs, stems).map((spot) => ({
        result,
        spot,
        worth: worthOf(result, spot),
      })),
    )
    .toSorted((left, right) => right.worth - left.worth)
  if (!best) return undefined
  const { result, spot } = best
  lay(result, media, spot)
  return { project: result.project, at: [Math.round(spot.startMs) / 1_000], why: spot.why }
}
