import { tellingStemsIn } from '../english/words.ts'
import { resultsAbout } from '../requests/index.ts'
import type { Facts } from './wish.ts'

/** What says of any clip which one it is among others, and of none what it is about. */
const PLACING = new Set(
  tellingStemsIn(
    `first second third fourth fifth last middle new old original early previous before start begin end
    one two three four five clip number video version set good bad nice like prefer want need get give
    bring put take go make no not yes please sorry actually wait really thing time delete remove rid back
    restore return undo`,
  ),
)

/** The words that tell what somebody speaks of, without the places of clips. */
export const tellingIn = (words: string): string[] =>
  tellingStemsIn(words).filter((stem) => !PLACING.has(stem) && !/\d/.test(stem))

/** The clips whose titles say most of some words. */
export function titledBy(words: string, ids: string[], facts: Facts): string[] {
  const { titles, projectIds } = facts.resultsOf(ids)
  return resultsAbout(tellingIn(words), titles).map((at) => projectIds[at]!)
}

/** The clips that a name means: by their titles, or else by what is said in them. */
export function calledBy(words: string, ids: string[], facts: Facts): string[] {
  const titled = titledBy(words, ids, facts)
  if (titled.length > 0) return titled
  const own = facts.resultsOf(ids).projectIds
  return resultsAbout(tellingIn(words), own.map(facts.saidIn)).map((at) => own[at]!)
}
