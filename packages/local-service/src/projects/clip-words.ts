import type { SpokenWord } from '../media/speech.ts'
import { type Fields, isFields, recordsOf } from '../server/fields.ts'
import { TICKS_PER_MS } from './document-time.ts'

function wordOf({ text, startTicks, endTicks }: Fields): SpokenWord {
  const [start, end] = [Number(startTicks) / TICKS_PER_MS, Number(endTicks) / TICKS_PER_MS]
  return { text: String(text), start, end }
}

/** What is said in an editor document, when it plays. */
export function clipWordsOf(document: unknown): SpokenWord[] {
  const project = isFields(document) && isFields(document.project) ? document.project : {}
  const { captions, timeline } = project
  const transcripts = isFields(captions) && isFields(captions.transcripts) && captions.transcripts
  if (!transcripts || !isFields(timeline)) return []
  const main = recordsOf(timeline.layers).find(({ id }) => id === timeline.mainLayerId)
  return recordsOf(main?.clips).flatMap(
    ({ video, startTicks, contentInTicks, durationTicks, speed = 1 }) => {
      const startMs = Number(contentInTicks) / TICKS_PER_MS
      const endMs = startMs + (Number(durationTicks) / TICKS_PER_MS) * Number(speed)
      const playedAt = (time: number): number =>
        Number(startTicks) / TICKS_PER_MS + (time - startMs) / Number(speed)
      return (
        recordsOf(isFields(video) && transcripts[String(video.assetId)])
          .map(wordOf)
          // A deleted word has no text.
          .filter(({ text }) => text !== '')
          .filter(({ start, end }) => (start + end) / 2 >= startMs && (start + end) / 2 < endMs)
          .map(({ text, start, end }) => ({ text, start: playedAt(start), end: playedAt(end) }))
      )
    },
  )
}
