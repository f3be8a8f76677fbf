import type { ClipSentence } from '../../../choosing/index.ts'
import type { Facts, Results } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { UNHEARD_FILM } from './unheard-film.ts'

export const SENTENCE_MS = 6_000

/** Two stories of a bakery */
export const BAKERS = {
  ring: [
    'One year my brother-in-law lost his wedding ring in the dough.',
    'We put a sign in the window.',
    'It came back from a lady in Canada, who wrote that the stollen was dry.',
  ],
  roof: [
    'Yeah, well, it was a long year.',
    'The roof nearly finished us.',
    'The beam underneath was like cake.',
  ],
}

/** The same with two more */
export const BAKERS_AND_MORE = {
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
  van: ['The van broke down in the snow.', 'We sold bread out of it for a week.'],
}

/** What else the film tells, and no clip shows */
const FURTHER = [
  'My daughter painted the van, and nobody could read the name on it. We drove it like that for years.',
  'At Christmas we bake four thousand stars. I dream of them until Easter.',
  'The oven came from France on a horse cart. It weighs as much as two elephants.',
  'A man once paid with a trumpet. I have never played it, but it hangs above the till.',
]
const FURTHER_AT_MS = 300_000
const FURTHER_MS = 20_000

/** Clips that were made of one film, each of which tells what stands beside its name */
export function finishedClips(stories: Record<string, string[]>): { made: Wish; facts: Facts } {
  const ids = Object.keys(stories)
  const sentencesOf = (id: string): ClipSentence[] =>
    stories[id]!.map((text, at) => {
      const startMs = (ids.indexOf(id) * 10 + at) * SENTENCE_MS
      const endMs = startMs + SENTENCE_MS
      return { text, startMs, endMs, isShown: true, isThere: true, isOpening: at === 0 }
    })
  const resultsOf = (projectIds: string[]): Results => ({
    projectIds,
    titles: projectIds.map((id) => stories[id]![0]!),
    shapes: projectIds.map(() => '9:16'),
    lengthsMs: projectIds.map((id) => stories[id]!.length * SENTENCE_MS),
    topics: projectIds.map((id) => `the ${id}`),
  })
  const facts: Facts = {
    ...UNHEARD_FILM,
    mediaIds: ['film'],
    resultsOf,
    partsOf: (id) => {
      const [first, last] = [sentencesOf(id)[0]!, sentencesOf(id).at(-1)!]
      return [{ mediaId: 'film', startMs: first.startMs, endMs: last.endMs }]
    },
    shownIn: (id) => facts.partsOf(id),
    saidIn: (id) => stories[id]!.join(' '),
    saidWithin: ({ startMs }) => FURTHER[(startMs - FURTHER_AT_MS) / FURTHER_MS] ?? '',
    spokenNear: sentencesOf,
    storiesTold: () =>
      FURTHER.map((_, at) => {
        const startMs = FURTHER_AT_MS + at * FURTHER_MS
        return { mediaId: 'film', startMs, endMs: startMs + FURTHER_MS }
      }),
    isDelivered: true,
  }
  const made: Wish = {
    request: `${ids.length} clips`,
    goal: 'CLIPS',
    count: ids.length,
    aspect: '9:16',
    links: [],
    isDone: true,
    made: ids,
    results: resultsOf(ids),
    makings: Object.fromEntries(ids.map((id) => [id, { request: `${ids.length} clips` }])),
  }
  return { made, facts }
}
