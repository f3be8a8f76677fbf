import { type Part, sharedMsOf } from '../../../choosing/index.ts'
import { stemOf, wordsIn } from '../../../english/words.ts'
import type { Taken } from '../../../runs/record/taken.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Facts, Results } from '../../wish/facts.ts'
import type { Wish } from '../../wish/wish.ts'
import type { OpenQuestions } from '../reply.ts'

/** Nobody wants to read more to learn a name or a sum. */
export const MOST_WORDS = 45
/** With fewer, nobody can tell what it is about. */
const FEWEST_WORDS = 14

export const quoteOf = (words: string[], from = 0, most = MOST_WORDS): string => {
  const end = from + most
  const quote = words.slice(from, end).join(' ')
  return `${from > 0 ? '…' : ''}${quote}${end < words.length ? '…' : ''}`
}

/** What is said in some of the finished clips */
export function contentsTold(
  { titles, projectIds }: Results,
  places: number[],
  { saidIn }: Pick<Facts, 'saidIn'>,
): string {
  const most = Math.ceil(MOST_WORDS / Math.max(1, places.length))
  return places
    .map((at) => ({
      title: titles[at],
      quote: quoteOf(saidIn(projectIds[at]!).split(' '), 0, Math.max(most, FEWEST_WORDS)),
    }))
    .map((values) => filled(REPLIES.contents, values))
    .join(' ')
}

/** Whoever asks if clips have something is told by the words that are said in them. */
export const clipsSayingOf =
  (clips: { title: string; said: () => string }[]): OpenQuestions['clipsSaying'] =>
  (words) => {
    const stems = words.map(stemOf)
    const held = clips.map(({ said }) => {
      const own = new Set(wordsIn(said()).map(stemOf))
      return stems.filter((stem) => own.has(stem)).length
    })
    const all = clips.filter((_, at) => stems.length > 0 && held[at] === stems.length)
    return { all: all.map(({ title }) => title), isAny: held.some((count) => count > 0) }
  }

/** Whether a clip shows most of a part of the film */
export const showsMostOf = (clip: Part, part: Part): boolean =>
  clip.mediaId === part.mediaId && sharedMsOf(clip, part) > (part.endMs - part.startMs) / 2

/** The finished clip that shows most of a part of the film, by its title */
export const clipShowing =
  ({ results }: Partial<Wish>, taken: Taken[]) =>
  (part: Part): string | undefined => {
    const { titles = [], projectIds = [] } = results ?? {}
    const shown = taken.filter((each) => showsMostOf(each, part))
    return titles[projectIds.findIndex((id) => shown.some(({ projectId }) => projectId === id))]
  }
