import { factsOf, type SentenceFacts } from './sentence-facts.ts'
import { NEED_WEIGHTS, WEIGHT_OF_NEEDS, weighed } from './weights.ts'

/** What is told further back has been said again since, or is the opening. */
const NEEDED_WITHIN = 8

/** Of a sentence without which the next one says nothing */
const SURELY_NEEDED = 4

/** What tells that a sentence makes no sense without a certain earlier one */
export type NeedSigns = Record<keyof typeof NEED_WEIGHTS, number>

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

/** Of each sentence, what it has to do with those before it */
export function needSignsIn(said: string[]): { place: number; needed: number; signs: NeedSigns }[] {
  const facts = said.map(factsOf)
  return facts.flatMap((own, place) => {
    const meant = meantBy(facts, place)
    return facts.slice(0, place).flatMap((other, needed) => {
      if (place - needed > NEEDED_WITHIN && needed > 0) return []
      const isNext = needed === place - 1
      const shared = [...own.stems].filter((stem) => other.stems.has(stem))
      const isFirst = (stem: string): boolean =>
        shared.includes(stem) && !facts.slice(0, needed).some(({ stems }) => stems.has(stem))
      const others = (stem: string): boolean =>
        facts.slice(0, place).some(({ stems }, at) => at !== needed && stems.has(stem))
      const known = own.things.filter(({ stem, isKnown }) => isKnown && isFirst(stem))
      const signs = {
        any: true,
        isNext,
        isNextButOne: needed === place - 2,
        isOpening: needed === 0,
        isOpeningNext: needed === 0 && isNext,
        namesPerson: meant.persons.includes(needed),
        namesPersonFirst: meant.firstPersons.includes(needed),
        namesThing: meant.thing === needed,
        namesSeveral: meant.several === needed,
        isPointedAt: isNext && own.isPointing,
        isAnswered: isNext && other.isAsking,
        isLeantOn: isNext && own.isLeaning,
        isFragmentOf: isNext && own.isFragment,
        isGoneOnShortly: isNext && own.isShort,
        known: Math.min(2, known.length),
        shared: Math.min(3, shared.length),
        onlyShared: Math.min(3, shared.filter((stem) => !others(stem)).length),
      }
      return { place, needed, signs: numbersOf(signs) }
    })
  })
}

const numbersOf = <Name extends string>(
  signs: Record<Name, number | boolean>,
): Record<Name, number> =>
  Object.fromEntries(Object.entries(signs).map(([name, sign]) => [name, Number(sign)])) as Record<
    Name,
    number
  >

/** How unlikely it is that a sentence makes sense without another one */
export const lackOf = (signs: NeedSigns): number =>
  Math.log1p(Math.exp(weighed(signs, NEED_WEIGHTS)))

/** "Just pulled it off his face" says nothing by itself. */
const isNothingWithout = ({ isNext, ...signs }: NeedSigns): boolean =>
  isNext > 0 && signs.isAnswered + signs.isFragmentOf + signs.isPointedAt + signs.namesThing > 0

/** How much each sentence of a story lacks without each of the others, by their places */
export function needsIn(said: string[]): number[][] {
  const needs = said.map(() => said.map(() => 0))
  for (const { place, needed, signs } of needSignsIn(said))
    needs[place]![needed] =
      WEIGHT_OF_NEEDS * lackOf(signs) + (isNothingWithout(signs) ? SURELY_NEEDED : 0)
  return needs
}
