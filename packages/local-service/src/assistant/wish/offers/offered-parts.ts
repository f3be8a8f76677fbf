import type { Part, Stretch } from '../../../choosing/index.ts'
import { clockOf, ORDINALS } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Offer } from '../offer.ts'

/** An answer from the film, and what may be made of it */
export type Said = {
  text: string
  offers: Offer[]
  /** What it tells of: whoever asks what else there is wants none of it again. */
  parts: Part[]
}

/** In words: what follows a colon in a detail isn't shown. */
function placeTold(ms: number): string {
  const whole = Math.round(ms / 1_000)
  const [minutes, seconds] = [Math.floor(whole / 60), whole % 60]
  return minutes === 0 ? `at ${seconds} s` : `at ${minutes} min ${seconds} s`
}

/** What clips of it are to be like, and all films that there are, by their ids: the same place is in each. */
type Like = { isFurther?: boolean; mood?: string; films?: string[] }

/** A button that makes a clip of a part of the film, beside finished ones where there are any */
export function offerOf(
  label: string,
  { startMs, endMs, mediaId = '' }: Stretch & Partial<Part>,
  { isFurther = false, mood = '', films = [] }: Like = {},
): Offer {
  const [from, to] = [clockOf(startMs), clockOf(endMs)]
  const words = [isFurther ? REPLIES.plans.more : '', mood].filter(Boolean)
  const kind = words.map((word) => `${word} `).join('')
  const place = films.length > 1 ? ORDINALS[films.indexOf(mediaId)] : undefined
  const film = place ? filled(REPLIES.truth.ofFilm, { place }) : ''
  const reply = filled(REPLIES.truth.offer, { from, to, kind }) + film
  return { label, detail: placeTold(startMs), reply }
}

/** What an answer quotes, likeliest first: a single passage needs no name. */
export const offersOf = (quoted: [quote: string, part: Part][], like?: Like): Offer[] =>
  quoted.map(([quote, part]) =>
    offerOf(quoted.length > 1 ? `“${quote}”` : REPLIES.film.offer, part, like),
  )

const OFFERED = /^1 (?:[\p{L}-]+ )*clip (from [\d:]+ to [\d:]+(?: about Film\p{L}+)?)$/u

/** Where the part lies that an offer is about: "from 8:02 to 8:30" */
export const placeOffered = ({ reply = '' }: Partial<Offer>): string | undefined =>
  OFFERED.exec(reply)?.[1]
