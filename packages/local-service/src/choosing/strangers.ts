import { personsIn } from './named-persons.ts'

/**
 * Tells how many in a story are only called "he" or "she" where the sentence that says who that is was left out,
 * by the places of those that are kept.
 */
export function createStrangers(said: string[]): (kept: number[]) => number {
  const persons = said.map(personsIn)
  const needs = persons.flatMap(({ meant }, at) =>
    [...meant].flatMap((person) => {
      const named = persons.slice(0, at).findLastIndex((each) => each.named.has(person))
      return named === -1 ? [] : { at, named }
    }),
  )
  return (kept) => {
    const left = new Set(kept)
    return needs.filter(({ at, named }) => left.has(at) && !left.has(named)).length
  }
}
