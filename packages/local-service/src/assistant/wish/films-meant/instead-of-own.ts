import { countNamed, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isOfClip } from '../marked.ts'
import { clipsNumbered } from '../named-clips/clips-described.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { placesOfFilm } from '../named-clips/clips-of-film.ts'
import type { Wish } from '../wish.ts'
import { COUNT, type FilmsSaid } from './films-listed.ts'

const SENTENCES = /(?<=[.!?])\s+/
const INSTEAD = / instead\b(?! of\b)/i
const SINGULAR = /^(?:another|something)\b|\b(?:one|clip)$/i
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
  if (!wanting || !words) return left
  const count = countNamed(words) ?? (SINGULAR.test(words) ? 1 : places.length)
  // "The bus is dull. Something else from there for it"
  const before = placesMentioned(left.slice(0, left.indexOf(wanting)), clips) ?? []
  const named = places.filter((at) => before.includes(at))
  const gone = [places, named].find(({ length }) => length === count)
  if (!gone) return left
  const order = ` instead of ${clipsNumbered(gone)}`
  const whole = INSTEAD.test(wanting)
    ? wanting.replace(INSTEAD, order)
    : wanting.replace(words, `${words}${order}`)
  return gone.length > 0 ? left.replace(wanting, whole) : left
}
