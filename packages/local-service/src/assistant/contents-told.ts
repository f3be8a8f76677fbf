import { type Part, sharedMsOf } from '../choosing/index.ts'
import type { Taken } from '../runs/moment.ts'
import { filled, REPLIES } from './replies.ts'
import type { Facts, Latest, Wish } from './wish.ts'

/** Nobody wants to read more to learn a name or a sum. */
export const MOST_WORDS = 45

export const quoteOf = (words: string[], from = 0, most = MOST_WORDS): string => {
  const end = from + most
  const quote = words.slice(from, end).join(' ')
  return `${from > 0 ? '…' : ''}${quote}${end < words.length ? '…' : ''}`
}

/** What is said in the finished clips that a question is about */
export function contentsTold(
  { results, spokenOf = [] }: Partial<Wish>,
  latest: Latest | undefined,
  { saidIn }: Facts,
): string {
  const { titles = [], projectIds = [] } = results ?? {}
  const places = [latest?.spoken.places ?? [], spokenOf].find(({ length }) => length > 0) ?? [
    ...titles.keys(),
  ]
  return places
    .map((at) => ({ title: titles[at], quote: quoteOf(saidIn(projectIds[at]!).split(' ')) }))
    .map((values) => filled(REPLIES.contents, values))
    .join(' ')
}

/** The finished clip that shows most of a part of the film, by its title */
export const clipShowing =
  ({ results }: Partial<Wish>, taken: Taken[]) =>
  (part: Part): string | undefined => {
    const { titles = [], projectIds = [] } = results ?? {}
    const shown = taken.filter(
      (each) =>
        each.mediaId === part.mediaId && sharedMsOf(each, part) > (part.endMs - part.startMs) / 2,
    )
    return titles[projectIds.findIndex((id) => shown.some(({ projectId }) => projectId === id))]
  }
