import type { Outcome } from '@kavrix/request-reader'

import { bestTogether } from '../../../../choosing/index.ts'
import { isUseful } from '../../../../meaning/liked.ts'
import {
  isOnlyMood,
  type MarkedPassage,
  topicPhraseOf,
  wantsAdvice,
} from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { isUntold, type Story } from '../there/stories-known.ts'

/** Of stories that tell as much of a name, it is for the one that says it, or that a network takes it for. */
const WORTH_OF_WORDS = 0.1
const WORTH_OF_OUTCOME = 0.1
/** A thing that is named gets its own story, however funny that is, and what is to be funny another one. */
const SHARE_OF_MOOD = 0.1

/** What is funny is a matter of taste, but what is no advice isn't called so. */
export const isOf = (kind: string, { whole }: Story, facts: Facts): boolean =>
  !wantsAdvice(kind) || isUseful(facts.kindsOf([whole!])) !== false

/** How much of what a name tells is said in a story */
function shareTold({ text }: MarkedPassage, { known }: Story): number {
  const stems = tellingIn(text)
  const told = new Set(tellingIn(known.said))
  return stems.filter((stem) => told.has(stem)).length / stems.length
}

/** The stories of which first clips are wanted, each with its name where it has one */
type StoriesNamed = { after: Outcome; names: Map<Story, MarkedPassage> }

/**
 * Which of all stories that no clip has shown each name is for. A network tells how many come and which these seem to
 * be; where others tell more of what is named, they come instead.
 */
export function storiesNamed(
  names: MarkedPassage[],
  after: Outcome,
  stories: Story[],
  facts: Facts,
): StoriesNamed {
  const places = [...stories.keys()].filter((at) => isUntold(stories[at]!))
  const isTaken = (at: number): boolean => after.stories[at]!.shapes.length > 0
  const taken = places.filter(isTaken)
  const parts = places.map((at) => stories[at]!.whole!)
  const told = names.map(({ text }) => facts.toldOf(topicPhraseOf(text), parts))
  const worths = names.map((name, each) => {
    const share = isOnlyMood(name.text) ? SHARE_OF_MOOD : 1
    return places.map((at, place) => {
      const worth = (told[each]?.[place] ?? 0) + WORTH_OF_WORDS * shareTold(name, stories[at]!)
      const isKind = isOf(name.text, stories[at]!, facts)
      return isKind ? share * (worth + (isTaken(at) ? WORTH_OF_OUTCOME : 0)) : 0
    })
  })
  const meant = bestTogether(worths.map((own) => own.filter((_, place) => isTaken(places[place]!))))
  const named = names.flatMap((name, at) =>
    meant[at] === undefined ? [] : { name, worths: worths[at]!, from: taken[meant[at]]! },
  )
  const best = bestTogether(named.map((each) => each.worths))
  const moves = named.map(({ name, from }, at) => ({ name, from, to: places[best[at]!]! }))
  const shown = [...after.stories]
  const to = new Set(moves.map((each) => each.to))
  const left = moves.filter(({ from }) => !to.has(from))
  const coming = moves.filter((each) => !isTaken(each.to))
  for (const [at, { to: next }] of coming.entries()) {
    const { from } = left[at]!
    shown[next] = after.stories[from]!
    shown[from] = { ...after.stories[from]!, shapes: [] }
  }
  return {
    after: { ...after, stories: shown },
    names: new Map(moves.map((each) => [stories[each.to]!, each.name])),
  }
}
