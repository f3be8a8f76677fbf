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
const SIDES = new Set<MarkedPassage['mark']>(['wanted', 'unwanted'])
/** Below this, a figure may count for nothing. */
const LIKELY = 0.35

const MOST_CLIPS = 15

/** "The first 20 seconds of the interview" */
const FILM =
  /^(?:the |my |this |that |our )?(?:interview|video|film|talk|recording|podcast|lecture|episode|stream|footage)$/i

/** "Too long. Two." counts minutes where there is one film; "two versions" do not. */
const isOfFilm = ({ mark, text, start }: MarkedPassage, whole: string): boolean =>
  mark === 'count' &&
  !/^(?:one|an?|1|single)\b/i.test(text) &&
  !/^ (?:\p{L}+ ){0,2}(?:clips?|shorts?|reels?|videos?|versions?|ones|teasers?|pieces|parts|bits|moments|stories|quotes|highlights)\b/iu.test(
    whole.slice(start + text.length),
  )

const phraseOf = ({ mark, text }: MarkedPassage): string =>
  mark === 'from' || mark === 'leftOut'
    ? (placesNamed(text, false)[0]?.phrase ?? text)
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

const OUT = 'without '

/** What a message strikes from the plan tells the sides: "I wrote Lisbon, but I mean Porto". */
function sidedBy(struck: string[], passage: MarkedPassage): MarkedPassage {
  // What may be no topic at all is asked about.
  if (passage.likelihood + passage.contrary < LIKELY_TOPIC) return passage
  const stems = tellingStemsIn(passage.text)
  const own = struck.find((piece) => tellingStemsIn(piece).some((stem) => stems.includes(stem)))
  const isWanted = own ? own.startsWith(OUT) : struck.some((piece) => !piece.startsWith(OUT))
  if (!own && !isWanted) return passage
  return { ...passage, mark: isWanted ? 'wanted' : 'unwanted', likelihood: 1, contrary: 0 }
}

/**
 * What may mean the opposite is asked about, and changes nothing before; what may count for nothing
 * is only told to be doubted.
 */
export function clearlySaid(reading: Reading, { state, form, count, seconds }: Present) {
  const { acts, subjects, struck, text: whole } = reading
  const isOfOneFilm =
    form !== undefined &&
    form !== 'clips' &&
    !acts.includes('clips') &&
    !/\b(?:clips|shorts|reels)\b/i.test(whole)
  // "15, not 5", of 5 clips
  const isOfNumber = new RegExp(String.raw`\b(?:not|instead of) ${count}\b`, 'i').test(whole)
  const isCounted = form === 'clips' && count !== undefined
  const isOfClips = state === 'none' || (isCounted && seconds === undefined)
  const isUncounted = reading.passages.every(({ mark }) => mark !== 'count')
  const told = reading.passages.map((each): MarkedPassage => {
    if (isOfOneFilm && isOfFilm(each, whole)) return { ...each, mark: 'length' }
    const isBare = each.mark === 'length' && /^\d+$/.test(each.text)
    // "Sorry, 15", where nobody has spoken of seconds
    const isCount = isOfNumber || (isUncounted && isOfClips && Number(each.text) <= MOST_CLIPS)
    return isBare && isCount ? { ...each, mark: 'count' } : each
  })
  const isUnclear = ({ mark, contrary, likelihood, text }: MarkedPassage): boolean =>
    tellingStemsIn(text).length > 0 &&
    !namesBrand(text) &&
    (contrary >= CONTRARY || (SIDES.has(mark) && likelihood < LIKELY_TOPIC))
  const passages = told.map((each) =>
    SIDES.has(each.mark) && isUnclear(each) ? sidedBy(struck, each) : each,
  )
  const isDoubted = (passage: MarkedPassage): boolean =>
    passage.mark !== 'results' &&
    passage.mark !== 'kept' &&
    !isUnclear(passage) &&
    numbersIn(passage.text).length > 0 &&
    passage.likelihood < LIKELY
  const isOfPlace = passages.some(({ mark }) => mark === 'from' || mark === 'leftOut')
  const isFilm = ({ text }: MarkedPassage): boolean => isOfPlace && FILM.test(text)
  const sure = passages.filter((each) => !isUnclear(each) && !isDoubted(each) && !isFilm(each))
  const contradicted = contradictedIn(sure)
  const clear = sure.filter((each) => !contradicted.flat().includes(each))
  // Beside what is clearly wanted, "talk" may be anything.
  const isTold = ({ mark, contrary }: MarkedPassage): boolean =>
    mark !== 'unwanted' && contrary < CONTRARY && clear.some(({ mark }) => mark === 'wanted')
  const open = passages.filter((each) => isUnclear(each) && !isFilm(each) && !isTold(each))
  const unclear = [...open, ...contradicted.map(([wanted]) => wanted!)].map((passage) =>
    topicNamed(phraseOf(passage)),
  )
  // Where a tool does it, nobody has to know by how much.
  const isByTool = acts.includes('tool') && subjects.length > 0
  const doubted =
    clear.length > 0 || isByTool ? [] : passages.filter(isDoubted).map(({ text }) => text)
  return { said: { ...reading, passages: clear }, unclear, doubted }
}
