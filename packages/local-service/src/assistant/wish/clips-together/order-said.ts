import type { MarkedPassage } from '../../../requests/index.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { clausesSaid } from './clauses-said.ts'
import { type NameSaid, namesSaidIn } from './names-said.ts'

/** Some words that name clips, and the places of these */
export type Name = MarkedPassage & { places: number[] }

const NUMBERS = /\border\b:? ((?:\d+\b(?:[\s,>–-]+|$)(?:(?:and|then) )?){2,})/i

/** "In the order 5, 3, 1": the places that a text lists by their numbers; nothing where it lists none */
export function numbersInOrder(text: string, { titles }: NamedClips): number[] | undefined {
  const [, list] = NUMBERS.exec(text) ?? []
  const places = [...new Set(list?.match(/\d+/g)?.map((number) => Number(number) - 1))]
  return places.length > 1 && places.every((at) => at in titles) ? places : undefined
}

/** "The race, then the brake and finally the bell": what only links names */
const LINKING = /\b(?:and|then|n|the|my|plus|followed|by|before|finally)\b/gi

const without = (text: string, names: NameSaid[]): string =>
  names.reduce((left, each) => left.replace(each.text, ' '), text)

/** "Helmet first, brothers last", "chain, then knees": the clips that a text lists, or tells where they come, whatever else it marks */
export function namesInOrder(text: string, marked: Name[], clips: NamedClips): Name[] {
  return clausesSaid(text).flatMap((clause): Name[] => {
    const names = namesSaidIn(clause, clips).filter((each) => tellingIn(each.text).length > 0)
    const isList = !/\p{L}/u.test(without(clause.text, names).replaceAll(LINKING, ''))
    if (!isList && clause.role !== 'placed') return []
    return names.flatMap(({ text: words, start }): Name | [] => {
      const isMarked = marked.some(
        (each) => each.start < start + words.length && start < each.start + each.text.length,
      )
      const places = isMarked ? [] : placesNamed(words, clips)
      return places.length === 1
        ? { mark: 'results', text: words, start, likelihood: 1, contrary: 0, places }
        : []
    })
  })
}
