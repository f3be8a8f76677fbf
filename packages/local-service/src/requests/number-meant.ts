import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed, TIME } from './marked/counts.ts'
import { type Place, placesMarked } from './marked/film-parts.ts'
import { isLength } from './marked/lengths.ts'
import type { Reading } from './reading.ts'
import { LONGEST_CLIP_MS } from './words/asked-length.ts'
import { namesHeld } from './words/moods.ts'
import { inDigits, numbersIn } from './words/numbers.ts'
import type { AskedTopic } from './words/topics.ts'

const SEVERAL =
  /\b(?:clips|shorts|reels|tiktoks|moments|highlights|videos|bits|parts|every\p{L}*|whenever)\b/iu
/** Whether words speak of clips without telling how many. */
export const namesSeveral = (text: string): boolean => SEVERAL.test(text)

/** "The bit from 3:00 to 4:30" */
const isOfClipLength = ({ from, to }: Place): boolean =>
  from.share === to.share && to.ms - from.ms <= LONGEST_CLIP_MS

/** How many parts of the film are marked of which each is a clip */
export const placesOfClips = (passages: MarkedPassage[]): number =>
  placesMarked(passages).filter((place) => !place.isOut && isOfClipLength(place)).length

/** "There are 9 songs, and I want one clip each": the only number that counts for nothing else */
function countOfEach({ text, passages }: Reading, each: MarkedPassage): number | undefined {
  const beside = passages.reduce((left, passage) => left.replace(passage.text, ''), text)
  const [size = 1, ...others] = new Set(numbersIn(inDigits(beside).replaceAll(TIME, '')))
  return size > 1 && others.length === 0 ? size * (countNamed(each.text) ?? 1) : undefined
}

/** The number that nobody says: each story is a clip, and a theme, as in "clips about prices", may be any number. */
export function numberMeant(said: Reading, topics: AskedTopic[]): number | undefined {
  const { text, subjects, passages } = said
  if (topics.length > 1) return topics.length
  const parts = placesOfClips(passages)
  if (parts > 1) return parts
  if (subjects.includes('single')) return 1
  const each = passages.find(({ mark }) => mark === 'each')
  if (each) return countOfEach(said, each)
  const isOfSeveral = namesSeveral(text) || topics.some(({ phrase }) => namesHeld(phrase))
  // "Something for our homepage, 60 seconds" is one piece.
  const isOnePiece = passages.some(isLength) || /\bsomething\b/i.test(text)
  if ((topics.length === 1 || (topics.length === 0 && isOnePiece)) && !isOfSeveral) return 1
  return isOfSeveral ? undefined : parts || undefined
}
