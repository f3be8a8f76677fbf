import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { isLength, type MarkedPassage, type Reading, shapeIn } from '../../../requests/index.ts'
import { placesAbout, placesCalled } from '../named-clips/clips-about.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { PresentPlan } from './present.ts'

const SENTENCE = /[^.!?]+/g
const WORD = /[\p{L}\p{N}][\p{L}\p{N}'’-]*/gu
/** What may stand between the names of a list: "the dog, the beds n lena" */
const JOIN = /^(?:and|n|plus|the|ones?)$/i
/** "Don't" and "she'd" name nothing, whoever says them in a clip. */
const SHORTENED = /['’](?:t|re|ll|ve|d|m)$/i

type Name = { place: number; start: number; text: string }

/** Names that follow each other with nothing but joins between them, each of another clip */
function listsIn(text: string, from: number, placeOf: (word: string) => number | undefined) {
  const lists: Name[][] = [[]]
  for (const { 0: word, index } of text.matchAll(WORD)) {
    if (JOIN.test(word)) continue
    const place = placeOf(word)
    const isNext = place !== undefined && !lists.at(-1)!.some((each) => each.place === place)
    if (!isNext) lists.push([])
    if (place !== undefined) lists.at(-1)!.push({ place, start: from + index, text: word })
  }
  return lists.filter(({ length }) => length > 1)
}

/**
 * "Dog beds lena n finger 15 sec each": clips that somebody names in a row are named one by one, in whatever way
 * they are written down.
 */
export function withListed(
  said: Reading,
  plan: PresentPlan,
  named: (place: number, start: number) => MarkedPassage,
): Reading {
  const { text, passages, acts } = said
  if (acts.includes('more') || acts.includes('others')) return said
  const sentences = [...text.matchAll(SENTENCE)]
  const lists = sentences.flatMap(({ 0: sentence, index }) => {
    const end = index + sentence.length
    const own = passages.filter(({ start }) => start >= index && start < end)
    const isOfClips = own.some(({ mark }) => mark === 'results')
    const isOfLook = shapeIn(sentence) !== undefined || own.some(isLength)
    if (!isOfClips && !isOfLook) return []
    // What nothing marks has to be what a clip is called by.
    const find = isOfClips ? placesAbout : placesCalled
    // "Lose the roof one" names no clip in which something was lost.
    const verbs = wordsWithTagsIn(sentence).flatMap(({ text: verb, is }) =>
      is('Verb') ? verb : [],
    )
    return listsIn(sentence, index, (word) => {
      const isName = tellingIn(word).length > 0 && !SHORTENED.test(word) && !verbs.includes(word)
      const places = isName ? find(word, plan) : []
      return places.length === 1 ? places[0] : undefined
    })
  })
  const isWithin = (each: MarkedPassage, list: Name[]): boolean =>
    each.start < list.at(-1)!.start + list.at(-1)!.text.length &&
    each.start + each.text.length > list[0]!.start
  const isKnown = (list: Name[]): boolean => {
    const places = passages
      .filter((each) => isWithin(each, list))
      .flatMap((each) => placesNamed(each.text, plan))
    return list.every(({ place }) => places.includes(place))
  }
  const own = lists.filter(
    (list) =>
      passages.every((each) => each.mark === 'results' || !isWithin(each, list)) && !isKnown(list),
  )
  if (own.length === 0) return said
  const left = passages.filter((each) => !own.some((list) => isWithin(each, list)))
  const names = own.flat().map(({ place, start }) => named(place, start))
  return {
    ...said,
    inDoubt: undefined,
    passages: [...left, ...names].toSorted((one, other) => one.start - other.start),
  }
}
