import { tellingStemsIn } from '../../english/words.ts'
import {
  type MarkedPassage,
  placesNamed,
  type Present,
  type LaterReading,
  namesBrand,
  numbersIn,
  topicNamed,
  topicPhraseOf,
} from '../../requests/index.ts'

/** From here on, what seems wanted may as well have to stay out. */
const CONTRARY = 0.3

/** Below this, what seems wanted may only be told. */
const LIKELY_TOPIC = 0.42
const SIDES = new Set<MarkedPassage['mark']>(['wanted', 'unwanted'])
/** Below this, a figure may count for nothing. */
const LIKELY = 0.5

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

/**
 * What may mean the opposite is asked about, and changes nothing before; what may count for nothing
 * is only told to be doubted.
 */
export function clearlySaid(reading: LaterReading, { form, count, seconds }: Present) {
  const { acts, subjects, text: whole } = reading
  const isOfOneFilm =
    form !== 'clips' && !acts.includes('clips') && !/\b(?:clips|shorts|reels)\b/i.test(whole)
  // "15, not 5", of 5 clips
  const isOfNumber = new RegExp(String.raw`\b(?:not|instead of) ${count}\b`, 'i').test(whole)
  const isOfClips = form === 'clips' && count !== undefined && seconds === undefined
  const passages = reading.passages.map((each): MarkedPassage => {
    if (isOfOneFilm && isOfFilm(each, whole)) return { ...each, mark: 'length' }
    const isBare = each.mark === 'length' && /^\d+$/.test(each.text)
    // "Sorry, 15", where nobody has spoken of seconds
    const isCount = isOfNumber || (isOfClips && Number(each.text) <= MOST_CLIPS)
    return isBare && isCount ? { ...each, mark: 'count' } : each
  })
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
  const isOfPlace = passages.some(({ mark }) => mark === 'from' || mark === 'leftOut')
  const isFilm = ({ text }: MarkedPassage): boolean => isOfPlace && FILM.test(text)
  const sure = passages.filter((each) => !isUnclear(each) && !isDoubted(each) && !isFilm(each))
  const contradicted = contradictedIn(sure)
  const clear = sure.filter((each) => !contradicted.flat().includes(each))
  // Beside what is clearly wanted, "talk" may be anything.
  const isTold = ({ contrary }: MarkedPassage): boolean =>
    contrary < CONTRARY && clear.some(({ mark }) => mark === 'wanted')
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
