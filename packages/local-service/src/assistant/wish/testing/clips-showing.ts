import type { ClipSentence, Part } from '../../../choosing/index.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { BAKERS, finishedClips, SENTENCE_MS } from './finished-clips.ts'

const STORIES = [
  [...BAKERS.ring, 'The sign is in a drawer now.'],
  BAKERS.roof,
  ['A man once paid with a trumpet.', 'It hangs above the till.'],
]
/** All that is said in the film, one story after the other */
export const SAID = STORIES.flatMap((story, number) =>
  story.map((text, at) => ({ text, number, isOpening: at === 0 })),
).map((sentence, at) => ({
  ...sentence,
  startMs: at * SENTENCE_MS,
  endMs: (at + 1) * SENTENCE_MS,
}))

export const within = ({ startMs, endMs }: Omit<Part, 'mediaId'>) =>
  SAID.filter((each) => each.startMs >= startMs && each.endMs <= endMs)

/** Clips of one film, by the first and the last sentence that each shows */
export function clipsShowing(shown: Record<string, [number, number]>): {
  made: Wish
  facts: Facts
} {
  const partOf = (id: string): Part => {
    const [first, last] = shown[id]!
    return { mediaId: 'film', startMs: SAID[first]!.startMs, endMs: SAID[last]!.endMs }
  }
  const textsOf = (part: Part): string[] => within(part).map(({ text }) => text)
  const { made, facts } = finishedClips(
    Object.fromEntries(Object.keys(shown).map((id) => [id, textsOf(partOf(id))])),
  )
  const stories = STORIES.map((_, number): Part => {
    const own = SAID.filter((each) => each.number === number)
    return { mediaId: 'film', startMs: own[0]!.startMs, endMs: own.at(-1)!.endMs }
  })
  const spokenAround = ([part]: Part[]): ClipSentence[] => {
    const around = stories.find(({ endMs }) => endMs > part!.startMs)!
    return within(around).map((each) => {
      const isShown = within(part!).includes(each)
      return { ...each, isShown, isThere: isShown }
    })
  }
  return {
    made,
    facts: {
      ...facts,
      partsOf: (id) => [partOf(id)],
      saidWithin: (part) => textsOf(part).join(' '),
      spokenAround,
      spokenNear: (id) => spokenAround([partOf(id)]),
      storiesTold: () => stories,
    },
  }
}
