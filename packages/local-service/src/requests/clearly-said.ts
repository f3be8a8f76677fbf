import type { MarkedPassage, Present } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { placesNamed } from './marked/film-parts.ts'
import { numbersIn } from './marked/numbers.ts'
import type { Reading } from './reading.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { namesBrand } from './words/brand.ts'

/** From here on, what seems wanted may as well have to stay out. */
const CONTRARY = 0.3

/** Below this, what seems wanted may only be told. */
const LIKELY_TOPIC = 0.42
/** From here on, nobody doubts that something is to stay out. */
const PLAIN = 0.85
/** Below this, what seems wanted beside it may only tell why. */
const LIKELY_BESIDE = 0.7
const SIDES = new Set<MarkedPassage['mark']>(['wanted', 'unwanted'])
/** Below this, a figure may count for nothing. */
const LIKELY = 0.35

/** "Too long. Two." counts minutes where there is one film; "two versions" do not. */
const isOfFilm = ({ mark, text, start }: MarkedPassage, whole: string): boolean =>
  mark === 'count' &&
  !/^(?:one|an?|1|single)\b/i.test(text) &&
  !/^ (?:\p{L}+ ){0,2}(?:clips?|shorts?|reels?|videos?|versions?|ones|teasers?|pieces|parts|bits|moments|stories|quotes|highlights)\b/iu.test(
    whole.slice(start + text.length),
  )

const phraseOf = ({ mark, text }: MarkedPassage): string =>
  mark === 'from' || mark === 'leftOut'
    ? (placesNamed(text, mark === 'leftOut')[0]?.phrase ?? text)
    : topicPhraseOf(text)

/** "Nothing about steam? Two should be steam engines": nobody wants both. */
function contradictedIn(passages: MarkedPassage[]): MarkedPassage[][] {
  const ofMark = (mark: MarkedPassage['mark']): MarkedPassage[] =>
    passages.filter((each) => each.mark === mark && tellingStemsIn(each.text).length > 0)
  return ofMark('wanted').flatMap((wanted) => {
    const stems = tellingStemsIn(wanted.text)
    const against = ofMark('unwanted').filter(({ text }) =>
      tellingStemsIn(text).every((stem) => stems.includes(stem)),
    )
    return against.length > 0 ? [[wanted, ...against]] : []
  })
}

/** "The one with the penguins" is there already, once there are clips. */
const isThere = ({ mark, text }: MarkedPassage): boolean =>
  mark === 'wanted' && /^the (?:one|clip) (?:with|about|where|of)\b/i.test(text)

/** "And the last one, too": a place among clips is no topic. */
const isPlace = ({ mark, text }: MarkedPassage): boolean =>
  mark === 'wanted' &&
  /^(?:the )?(?:first|second|third|fourth|fifth|last|newest)(?: (?:ones?|two|three))?$/i.test(text)

/** What a mark can only mean where there is one film, or where clips are finished: "can it be 2?" */
function asMeant({ acts, passages, text }: Reading, { state, form }: Present): MarkedPassage[] {
  const isOfOneFilm =
    form !== undefined &&
    form !== 'clips' &&
    !acts.includes('clips') &&
    !/\b(?:clips|shorts|reels)\b/i.test(text)
  return passages.map((each) => {
    const isClip = isPlace(each) || (!acts.includes('more') && isThere(each))
    if (state === 'made' && form === 'clips' && isClip) return { ...each, mark: 'results' }
    return isOfOneFilm && isOfFilm(each, text) ? { ...each, mark: 'length' } : each
  })
}

/** Nobody can tell whether it is wanted at all, or to stay out. */
const isUnclear = ({ mark, contrary, likelihood, text }: MarkedPassage): boolean =>
  tellingStemsIn(text).length > 0 &&
  !namesBrand(text) &&
  (contrary >= CONTRARY || (SIDES.has(mark) && likelihood < LIKELY_TOPIC))

const isDoubted = (passage: MarkedPassage): boolean =>
  passage.mark !== 'results' &&
  passage.mark !== 'kept' &&
  !isUnclear(passage) &&
  numbersIn(passage.text).length > 0 &&
  passage.likelihood < LIKELY

/**
 * What may mean the opposite is asked about, and changes nothing before; what may count for nothing
 * is only told to be doubted.
 */
export function clearlySaid(reading: Reading, present: Present) {
  const { acts, subjects } = reading
  const passages = asMeant(reading, present)
  const contradicted = contradictedIn(passages)
  const consistent = passages.filter((each) => !contradicted.flat().includes(each))
  const isRefused = consistent.some(
    ({ mark, likelihood }) => mark === 'unwanted' && likelihood >= PLAIN,
  )
  // "Not uncle Ray, 2 beers in and he's on to politics": what stands beside it may be the reason.
  const isReason = ({ mark, likelihood }: MarkedPassage): boolean =>
    isRefused && present.state !== 'none' && mark === 'wanted' && likelihood < LIKELY_BESIDE
  const clear = consistent.filter((each) => !isUnclear(each) && !isDoubted(each) && !isReason(each))
  // Beside what is clearly wanted, "talk" may be anything.
  const isTold = ({ mark, contrary }: MarkedPassage): boolean =>
    mark !== 'unwanted' && contrary < CONTRARY && clear.some(({ mark }) => mark === 'wanted')
  const open = consistent.filter((each) => isUnclear(each) && !isTold(each) && !isReason(each))
  const unclear = [...open, ...contradicted.map(([wanted]) => wanted!)].map((passage) =>
    topicNamed(phraseOf(passage)),
  )
  // Where a tool does it, nobody has to know by how much.
  const isByTool = acts.includes('tool') && subjects.length > 0
  const doubted =
    clear.length > 0 || isByTool ? [] : passages.filter(isDoubted).map(({ text }) => text)
  return { said: { ...reading, passages: clear }, unclear, doubted }
}
