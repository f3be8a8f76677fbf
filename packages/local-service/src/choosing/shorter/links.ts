import type { Link } from '@kavrix/request-reader'

import type { SentenceFacts } from './sentence-facts.ts'

/** What is told further back has been said again since, or is the opening. */
const LINKED_WITHIN = 8

/** What the network may overlook: "he" or "it" where nobody has heard who or what that is */
const UNNAMED = 3
/** "Nine pence" that nobody has heard of */
const TOLD_AGAIN = 9

/** The earlier sentences that a sentence may speak of without a name, by their places */
function meantBy(facts: SentenceFacts[], place: number) {
  const { meant, meansThing, meansSeveral } = facts[place]!
  const earlier = facts.slice(0, place)
  const newThing = earlier.findLastIndex(({ things }, at) =>
    things.some(
      ({ stem, isSeveral, isPerson }) =>
        !isSeveral && !isPerson && !earlier.slice(0, at).some(({ stems }) => stems.has(stem)),
    ),
  )
  return {
    persons: [...meant].map((person) => earlier.findLastIndex(({ named }) => named.has(person))),
    firstPersons: [...meant].map((person) => earlier.findIndex(({ named }) => named.has(person))),
    thing: meansThing ? newThing : -1,
    several: meansSeveral
      ? earlier.findLastIndex(({ things }) => things.some(({ isSeveral }) => isSeveral))
      : -1,
  }
}

const isSaidOnlyBy =
  (one: SentenceFacts, facts: SentenceFacts[], before: number) =>
  (phrase: string): boolean =>
    one.phrases.has(phrase) &&
    !facts.slice(0, before).some((each) => each !== one && each.phrases.has(phrase))

/** What each sentence of a story has to do with those before it */
export const linksIn = (facts: SentenceFacts[]): Link[] =>
  facts.flatMap((own, place) => {
    const meant = meantBy(facts, place)
    return facts.slice(0, place).flatMap((other, earlier) => {
      if (place - earlier > LINKED_WITHIN && earlier > 0) return []
      const isNext = earlier === place - 1
      const shared = [...own.stems].filter((stem) => other.stems.has(stem))
      const isFirst = (stem: string): boolean =>
        shared.includes(stem) && !facts.slice(0, earlier).some(({ stems }) => stems.has(stem))
      const others = (stem: string): boolean =>
        facts.slice(0, place).some(({ stems }, at) => at !== earlier && stems.has(stem))
      const known = own.things.filter(({ stem, isKnown }) => isKnown && isFirst(stem))
      const signs = [
        isNext,
        earlier === place - 2,
        earlier === 0,
        earlier === 0 && isNext,
        meant.persons.includes(earlier),
        meant.firstPersons.includes(earlier),
        meant.thing === earlier,
        meant.several === earlier,
        isNext && own.isPointing,
        isNext && other.isAsking,
        isNext && own.isLeaning,
        isNext && own.isFragment,
        isNext && own.isShort,
        Math.min(2, known.length),
        Math.min(3, shared.length),
        Math.min(3, shared.filter((stem) => !others(stem)).length),
      ]
      const isUnnamed =
        meant.persons.includes(earlier) || (isNext && (meant.thing === earlier || own.isPointing))
      const isToldAgain = !isNext && [...own.phrases].some(isSaidOnlyBy(other, facts, place))
      const lacking = (isUnnamed ? UNNAMED : 0) + (isToldAgain ? TOLD_AGAIN : 0)
      return { place, earlier, signs: signs.map(Number), lacking }
    })
  })
