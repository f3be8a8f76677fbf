import { countNamed, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isOfClip } from '../marked.ts'
import { clipsNumbered } from '../named-clips/clips-described.ts'
import { placesOfFilm } from '../named-clips/clips-of-film.ts'
import type { Wish } from '../wish.ts'
import { COUNT, type FilmsSaid } from './films-listed.ts'

const SENTENCES = /(?<=[.!?])\s+/
const INSTEAD = / instead\b(?! of\b)/i
const OTHERS = new RegExp(
  String.raw`\b(?:another(?: one| clip)?|(?:${COUNT} )?(?:others?|(?:other|different|new) (?:ones?|clips?)|something else))\b`,
  'i',
)

/**
 * "Two others from that film instead": where no clip is named, they come for those that show it, as far as these are as
 * many. What is left of the message then names them.
 */
export function insteadOfOwn({ shares, left }: FilmsSaid, there: Wish, facts: Facts): string {
  const clips = presentOf(there, facts)
  const [share, other] = shares
  const places = there.isDone && share && !other ? placesOfFilm(share.film, clips) : []
  const wanting = left.split(SENTENCES).find((sentence) => {
    const { acts, passages } = readingOf(sentence, clips.present)
    return acts.includes('others') && !passages.some(isOfClip) && OTHERS.test(sentence)
  })
  const [words] = OTHERS.exec(wanting ?? '') ?? []
  if (!wanting || !words || (countNamed(words) ?? places.length) !== places.length) return left
  const order = ` instead of ${clipsNumbered(places)}`
  const whole = INSTEAD.test(wanting)
    ? wanting.replace(INSTEAD, order)
    : wanting.replace(words, `${words}${order}`)
  return places.length > 0 ? left.replace(wanting, whole) : left
}
