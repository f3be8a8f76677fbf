import { USUAL_LENGTHS } from '../choosing/index.ts'
import { type Brief, looksOf } from '../conversations/brief.ts'
import { filmWordOf, filmWordsIn } from '../film-names/film-words.ts'
import { DISPLAY_SIZES } from '../projects/clip-document.ts'
import { askedOf, partsOfClips, stretchOfPlace } from '../requests/index.ts'
import type { Taken } from '../runs/film/moment.ts'
import { VIDEO_MS } from './sent-films.ts'

/** A clip lasts until its sentence ends, a little longer than somebody has asked for. */
const TO_THE_END = 1.05
function usualMsOf({ goal, request }: Brief): number {
  if (goal === 'EDIT') return VIDEO_MS / TO_THE_END
  const form = goal === 'TEASER' ? 'teaser' : askedOf(request).isSummary ? 'summary' : 'clip'
  return USUAL_LENGTHS[form].bestMs
}

const TITLES = [
  'The first day',
  'The long way',
  'The sea',
  'The letter',
  'The end',
  'A guest',
  'The bridge',
  'Bad weather',
  'The question',
  'Coming home',
]

/** What would come of a plan, with what each result shows, beside the clips that are there. */
export function resultsOf(brief: Brief, earlier: Taken[], lengthMs = usualMsOf(brief)) {
  const { outputs, request, media } = brief
  const { places, topic, shares = [] } = askedOf(request, outputs)
  const looks = looksOf(brief)
  const parts = partsOfClips(places, outputs)
    .filter(({ from }) => !from.said)
    .map((place) => stretchOfPlace(place, VIDEO_MS))
  // Clips of two films are never called alike.
  const ofOthers = earlier.filter(({ mediaId }) => !media.includes(mediaId)).length
  return Array.from({ length: outputs }, (_, at) => {
    const projectId = `result-${earlier.length + at}`
    const startMs = (earlier.length + at) * 60_000
    const part = parts[at] ?? { startMs, endMs: startMs + lengthMs * TO_THE_END }
    const result = {
      projectId,
      title: TITLES[(ofOthers + at) % TITLES.length],
      durationMs: part.endMs - part.startMs,
      ...DISPLAY_SIZES[looks[at]!.aspect],
      type: 'CLIP',
    }
    const told = (shares[at] ?? topic)?.phrase
    const named = filmWordsIn(told ?? '')
    const wanted = media.filter((id) => named.includes(filmWordOf(id)))
    const films = wanted.length > 0 ? wanted : media
    const taken: Taken = { ...part, mediaId: films[at % films.length]!, projectId, topic: told }
    return { result, taken }
  })
}
