import { tellingStemsIn } from '../../english/words.ts'
import {
  type MarkedPassage,
  placesNamed,
  type Present,
  type Reading,
  topicNamed,
  topicPhraseOf,
} from '../../requests/index.ts'

/** From here on, what seems wanted may as well have to stay out. */
const CONTRARY = 0.3

/** Below this, what seems wanted may only be told. */
const LIKELY_TOPIC = 0.42
/** Below this, a figure may count for nothing. */
const LIKELY = 0.5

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

/**
 * What may mean the opposite is asked about, and changes nothing before; what may count for nothing
 * is only told to be doubted.
 */
export function clearlySaid(reading: Reading, { form }: Present) {
  const passages = reading.passages.map((each) =>
    form !== 'clips' && isOfFilm(each, reading.text) ? { ...each, mark: 'length' as const } : each,
  )
  const isUnclear = ({ mark, contrary, likelihood, text }: MarkedPassage): boolean =>
    tellingStemsIn(text).length > 0 &&
    (contrary >= CONTRARY || (mark === 'wanted' && likelihood < LIKELY_TOPIC))
  const isDoubted = (passage: MarkedPassage): boolean =>
    !isUnclear(passage) && /\d/.test(passage.text) && passage.likelihood < LIKELY
  const isOfPlace = passages.some(({ mark }) => mark === 'from' || mark === 'leftOut')
  const isFilm = ({ text }: MarkedPassage): boolean => isOfPlace && FILM.test(text)
  const clear = passages.filter((each) => !isUnclear(each) && !isDoubted(each) && !isFilm(each))
  const unclear = passages
    .filter((each) => isUnclear(each) && !isFilm(each))
    .map((passage) => topicNamed(phraseOf(passage)))
  const doubted = clear.length > 0 ? [] : passages.filter(isDoubted).map(({ text }) => text)
  return { said: { ...reading, passages: clear }, unclear, doubted }
}
