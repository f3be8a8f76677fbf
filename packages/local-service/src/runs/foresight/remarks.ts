import { filled, REPLIES } from '../../assistant/replies.ts'
import { lengthOf } from '../../choosing/index.ts'
import { isOfFilms } from '../../film-names/film-words.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { askedOf, topicsTogether, withPlanLines } from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import { isSpokenOf } from '../asked/films-asked.ts'
import type { Brief } from '../brief.ts'
import { momentsFor } from '../choice/moments.ts'
import type { Moment } from '../clips/moment.ts'
import { type Meant, NOTHING_MEANT } from '../film/meant-passages.ts'
import { untoldQuestionsIn } from '../film/questions.ts'
import { filmFor } from '../film/run-film.ts'
import { retakesIn } from '../film/tidying.ts'
import { lengthIn } from './spoken-length.ts'

const { remarks: TEXTS } = REPLIES

/** Why there are no captions, of one video or of all. */
function onSilence(videos: HeardVideo[], kind: 'silent' | 'unknown-language'): string[] {
  const concerned = videos.filter(({ hearing }) => hearing.kind === kind)
  if (concerned.length === 0) return []
  if (concerned.length === videos.length) return [TEXTS[kind].all]
  const names = concerned.map(({ source }) => `“${source.name ?? source.fileName}”`)
  return [TEXTS[kind].some.replace('{names}', new Intl.ListFormat('en').format(names))]
}

const quoted = (texts: string[]): string =>
  new Intl.ListFormat('en').format(texts.map((text) => `“${text}”`))

/** What a summary was to tell, and nobody does */
function onSummary(brief: Brief, videos: HeardVideo[]): string[] {
  const { wanted, isSummary } = askedIn(videos, brief)
  const isHeard = videos.some(({ hearing }) => hearing.kind === 'heard')
  if (brief.goal === 'EDIT' || !isHeard || !isSummary) return []
  const lost = topicsTogether(wanted.filter((each) => each.count && !isSpokenOf(each, videos)))
  return lost ? [filled(TEXTS.nowhere, { topic: lost.phrase })] : []
}

/** Who speaks of an election in other words may still be heard. */
function onBarred(brief: Brief, videos: HeardVideo[], { unwanted }: Meant): string[] {
  const barred = askedIn(videos, brief).barred.filter(({ stems }) => !isOfFilms(stems))
  const quotes = quoted(unwanted.flatMap(({ isSaid, quote }) => (isSaid ? [] : quote)))
  const named = topicsTogether(barred)
  if (quotes && named) {
    const told = TEXTS.unwanted.replace('{topic}', () => named.phrase)
    return [told.replace('{quotes}', () => quotes)]
  }
  const isHeard = videos.some(({ hearing }) => hearing.kind === 'heard')
  const unheard = isHeard ? barred.filter((each) => !isSpokenOf(each, videos)) : []
  const topic = brief.goal === 'EDIT' ? undefined : topicsTogether(unheard)
  return topic ? [TEXTS.barred.replace('{topic}', () => topic.phrase)] : []
}

/** A film may have no questions, or nobody can tell them from the answers. */
function onQuestions({ request }: Brief, videos: HeardVideo[]): string[] {
  const place = untoldQuestionsIn(askedOf(request), videos)
  return place ? [TEXTS.questions[place.isOut ? 'leftOut' : 'only']] : []
}

/** Less than this is the air around the words. */
const NOTABLE_MS = 3_000

function onRetakes(count: number, savedMs: number): string[] {
  const { none, one, many, saved } = TEXTS.retakes
  const found = count > 1 ? many.replace('{count}', String(count)) : count === 1 ? one : none
  return savedMs < NOTABLE_MS ? [found] : [found, saved.replace('{length}', lengthIn(savedMs))]
}

const lengthOfAll = (moments: Moment[]): number =>
  moments
    .flatMap((moment) => [moment, ...(moment.sequels ?? [])])
    .reduce((sum, part) => sum + lengthOf(part), 0)

/** What was cut out of whole videos, beside what was to be left out of them in any case. */
function onCuts(brief: Brief, videos: HeardVideo[], moments: Moment[]): string[] {
  const { goal, request } = brief
  const { isPauseless, isRetakeless } = askedOf(request)
  const isHeard = videos.some(({ hearing }) => hearing.kind === 'heard')
  if (goal !== 'EDIT' || !isHeard || !(isPauseless || isRetakeless)) return []
  const uncut = withPlanLines(request, [
    ['Keeping', 'pauses'],
    ['Keeping', 'bad takes'],
  ])
  const whole = momentsFor({ ...brief, request: uncut }, filmFor(brief, videos))
  const savedMs = lengthOfAll(whole) - lengthOfAll(moments)
  if (isRetakeless) return onRetakes(retakesIn(videos), savedMs)
  const length = lengthIn(savedMs)
  return [length ? TEXTS.pauses.some.replace('{length}', length) : TEXTS.pauses.none]
}

/** Which clips can't become as long, or as short, as they are wanted */
export function remarksOnLength(moments: Moment[]): string[] {
  const told = (texts: typeof TEXTS.short, own: Moment[]): string[] =>
    own.length > 0
      ? [
          filled(texts[own.length === 1 ? 'one' : 'many'], {
            quotes: quoted(own.map(({ title }) => title)),
          }),
        ]
      : []
  return [
    ...told(
      TEXTS.short,
      moments.filter(({ isShort }) => isShort),
    ),
    ...told(
      TEXTS.long,
      moments.filter(({ isLong }) => isLong),
    ),
  ]
}

/** What a person has to know of a choice before they pay for it. */
export const remarksOnChoice = (
  brief: Brief,
  videos: HeardVideo[],
  moments: Moment[],
  meant: Meant = NOTHING_MEANT,
): string[] => [
  ...onSummary(brief, videos),
  ...remarksOnLength(moments),
  ...onQuestions(brief, videos),
  ...onBarred(brief, videos, meant),
]

/** What a person would wonder about when seeing these results. */
export const remarksOn = (brief: Brief, videos: HeardVideo[], moments: Moment[]): string[] => [
  ...onCuts(brief, videos, moments),
  ...onSilence(videos, 'silent'),
  ...onSilence(videos, 'unknown-language'),
]
