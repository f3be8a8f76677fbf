import type { MarkedPassage, Present } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { numbersIn } from './marked/numbers.ts'
import { withoutWhole } from './marked/whole-beside.ts'
import type { Reading } from './reading.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'

/** From here on, what seems wanted may as well have to stay out. */
const CONTRARY = 0.3
/** Below this, what seems wanted may only be told. */
const LIKELY_TOPIC = 0.42
/** From here on, nobody doubts that something is to stay out. */
const PLAIN = 0.85
/** Below this, what seems wanted beside something that is to stay out may only tell why. */
const LIKELY_BESIDE = 0.7
/** Below this, a figure may count for nothing. */
const LIKELY = 0.35

const isTopic = ({ mark }: MarkedPassage): boolean => mark === 'wanted' || mark === 'unwanted'

/** "And the last one, too": a place among clips is no topic. */
const isPlace = ({ mark, text }: MarkedPassage): boolean =>
  mark === 'wanted' &&
  /^(?:the )?(?:first|second|third|fourth|fifth|last|newest)(?: (?:ones?|two|three))?$/i.test(text)

/** What a mark can only mean where there is one film, or where clips are finished: "can it be 2?" */
function asMeant({ acts, passages }: Reading, { state, form = 'clips' }: Present): MarkedPassage[] {
  const isOfOneFilm = form !== 'clips' && !acts.includes('clips')
  return passages.map((each) => {
    if (state === 'made' && isPlace(each)) return { ...each, mark: 'results' }
    return isOfOneFilm && each.mark === 'count' ? { ...each, mark: 'length' } : each
  })
}

/** Nobody can tell whether it is wanted at all, or to stay out. */
const isUnclear = (passage: MarkedPassage): boolean =>
  (passage.contrary >= CONTRARY || (isTopic(passage) && passage.likelihood < LIKELY_TOPIC)) &&
  tellingStemsIn(passage.text).length > 0

const isDoubted = ({ text, likelihood }: MarkedPassage): boolean =>
  likelihood < LIKELY && numbersIn(text).length > 0

/** What may mean the opposite is asked about, and changes nothing before. */
export function clearlySaid(reading: Reading, present: Present) {
  const all = asMeant(reading, present)
  const passages = withoutWhole(all, reading.text)
  const isRefused =
    present.state !== 'none' &&
    passages.some(({ mark, likelihood }) => mark === 'unwanted' && likelihood >= PLAIN)
  // "Not uncle Ray, 2 beers in and he's on to politics"
  const isReason = ({ mark, likelihood }: MarkedPassage): boolean =>
    isRefused && mark === 'wanted' && likelihood < LIKELY_BESIDE
  const told = passages.filter((each) => !isReason(each))
  const clear = told.filter((each) => !isUnclear(each) && !isDoubted(each))
  // Beside what is clearly wanted, "talk" may be anything.
  const isWanted = clear.some(({ mark }) => mark === 'wanted')
  const isOpen = ({ mark, contrary }: MarkedPassage): boolean =>
    !isWanted || mark === 'unwanted' || contrary >= CONTRARY
  const unclear = told
    .filter((each) => isUnclear(each) && isOpen(each))
    .map(({ text }) => topicNamed(topicPhraseOf(text)))
  const isBesideWhole = passages.length < all.length
  return { said: { ...reading, passages: clear }, unclear, isBesideWhole }
}
