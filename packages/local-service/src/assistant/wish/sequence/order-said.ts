import type { Reading } from '../../../requests/index.ts'
import { namesInOrder } from '../clips-together/order-said.ts'
import { isReversed, placesTogether } from '../clips-together/places-together.ts'
import { isOfClip } from '../marked.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { inPlacesWanted } from '../named-clips/places-wanted.ts'

/** The places of all clips in the order in which a message wants them; nothing where it names none */
export function orderSaid(said: Reading, known: NamedClips): number[] | undefined {
  // Whatever only comes close to a name is told by another clip, or by none.
  const clips = { ...known, meant: undefined }
  const { text, passages } = said
  const inPlaces = inPlacesWanted(text, clips)
  if (inPlaces) return inPlaces.order
  const isMarked = passages.some(
    (each) =>
      (isOfClip(each) || each.mark === 'wanted') && placesNamed(each.text, clips).length > 0,
  )
  if (!isMarked && !isReversed(text) && namesInOrder(text, [], clips).length === 0) return undefined
  const all = [...clips.titles.keys()]
  const places = placesTogether(said, { names: clips, usual: all }, true)
  return places.length === 0 ? undefined : [...new Set([...places, ...all])]
}
