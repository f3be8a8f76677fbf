import { inDigits, numbersIn, type Reading } from '../../../requests/index.ts'
import { namesInOrder } from '../clips-together/order-said.ts'
import { isReversed, placesTogether } from '../clips-together/places-together.ts'
import { isOfClip } from '../marked.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { inPlacesWanted } from '../named-clips/places-wanted.ts'
import { inOrderTold, withSwapsTold } from './order-told.ts'

/** "In the order 3 1 4 2": nothing else is said there. */
const ONLY_NUMBERS =
  /^\W*(?:(?:\d+|make|put|want|i|like|in|the|this|that|order|them|it|as|to|please|pls|clips?|numbers?|and|then)\b\W*)+$/i

/** The places of all clips where a text only counts them in another order, "4, 2, 1, 3" */
export function orderCounted(text: string, { titles }: NamedClips): number[] | undefined {
  const said = inDigits(text)
  const places = numbersIn(said).map((number) => number - 1)
  const isOfAll =
    titles.length > 2 &&
    places.length === titles.length &&
    [...titles.keys()].every((at) => places.includes(at))
  return isOfAll && ONLY_NUMBERS.test(said) ? places : undefined
}

/** The places of all clips in the order in which a message wants them; nothing where it names none */
export function orderSaid(said: Reading, known: NamedClips): number[] | undefined {
  // Whatever only comes close to a name is told by another clip, or by none.
  const clips = { ...known, meant: undefined }
  const { text, passages } = said
  const order = orderCounted(text, clips) ?? inPlacesWanted(text, clips)?.order
  if (order) return order
  const all = [...clips.titles.keys()]
  const ordered = { names: known, usual: all }
  const { places: swapped, left } = withSwapsTold(text, ordered)
  const told = inOrderTold(left, swapped, ordered) ?? (left === text ? undefined : swapped)
  if (told) return told
  const isMarked = passages.some(
    (each) =>
      (isOfClip(each) || each.mark === 'wanted') && placesNamed(each.text, clips).length > 0,
  )
  if (!isMarked && !isReversed(text) && namesInOrder(text, [], clips).length === 0) return undefined
  const places = placesTogether(said, { names: clips, usual: all }, true)
  return places.length === 0 ? undefined : [...new Set([...places, ...all])]
}
