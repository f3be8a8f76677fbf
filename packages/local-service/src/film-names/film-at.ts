import { wordsWithTagsIn } from '../english/grammar.ts'
import { stemOf, tellingStemsIn } from '../english/words.ts'
import { type Film, FILM, isNameOf, KIND, nameOf } from './film.ts'
import { filmPlaced, type Placed } from './films-placed.ts'

/** "One of them from the interview" */
const NAME = /^(?!(?:them|these|those|it)\b)[\p{L}\p{N}'’]+(?:[ _,:/-]+[\p{L}\p{N}'’]+){0,9}/u
const BEHIND_NAME = new RegExp(
  String.raw`^(?:\.\w{3,4}\b)?["”»]?(?:(?:['’]?s)? (?:${FILM}|${KIND}|one|file)\b)?`,
  'i',
)
/** "The tax webinar", but "the interview" may be spoken of in any film. */
const IS_FILM = new RegExp(String.raw`(?:\b${FILM}|\p{L} ${KIND})$`, 'iu')
/** "The sheep story" is told in a film, and is none. */
const IS_PART = /^ (?:stor(?:y|ies)|bits?|parts?|scenes?|moments?|clips?|ones)\b/i

/** A film where a text begins with its name or place, and how much of the text that takes. */
export type Found = {
  film: Film
  end: number
  isCalledFilm: boolean
  isCalledOne?: boolean
  described?: number
  /** Where its place names it */
  placed?: Placed
}

const NEXT = /^ (\p{L}+)(?=\s*(?:[,.;!?]|$|(?:and|about|with|where)\b))/u

const ANYBODY = /^(?:guy|lady|man|woman|girl|boy|bloke|dude|chap|gentleman|person)$/i

/** "The guitar maker", of whom nobody speaks in the film about the guitar, is who speaks there, and so is "the guitar man". */
function describedBehind(text: string, { called }: Film): number {
  const [words = '', noun = ''] = NEXT.exec(text) ?? []
  const isUnsaid = called?.said !== undefined && noun !== '' && !called.said.has(stemOf(noun))
  const isSpeaker = isUnsaid && wordsWithTagsIn(`the${words}`).at(-1)?.is('Noun')
  return isSpeaker || ANYBODY.test(noun) ? words.length : 0
}

const BY_TOPIC = new RegExp(
  String.raw`^(?:(?<one>one)|${FILM}|${KIND}) (?:about|with|on|of) (?:the |an? )?(?=\p{L})`,
  'iu',
)

/** "The interview with the ferry captain", "the one about the clocks" */
export function filmDescribed(text: string, films: Film[]): Found | undefined {
  const { 0: start = '', groups = {} } = BY_TOPIC.exec(text) ?? {}
  const found = start ? filmAt(text.slice(start.length), films) : undefined
  if (!found || found.placed) return undefined
  const isCalledOne = groups.one !== undefined
  return { ...found, end: start.length + found.end, isCalledFilm: !isCalledOne, isCalledOne }
}

export function filmAt(text: string, films: Film[], latest?: Film): Found | undefined {
  const placed = filmPlaced(text, films, latest)
  if (placed) return { ...placed, placed }
  const words = [...(NAME.exec(text)?.[0] ?? '').matchAll(/[\p{L}\p{N}'’]+/gu)]
  for (const { 0: word, index } of words.toReversed()) {
    const end = index + word.length
    const stems = tellingStemsIn(text.slice(0, end).replaceAll('_', ' '))
    const [film, other] = films.filter((each) => isNameOf(stems, each))
    if (!film || other || stems.at(-1) !== stemOf(word)) continue
    // Beside a comma, only a title as it is written goes on.
    const isTitle = stems.length >= tellingStemsIn(nameOf(film)).length
    if (/[,:]/.test(text.slice(0, end)) && !isTitle) continue
    if (IS_PART.test(text.slice(end))) return undefined
    const [behind] = BEHIND_NAME.exec(text.slice(end))!
    const isCalledOne = / one$/i.test(text.slice(0, end) + behind)
    const isCalledFilm = (!isCalledOne && /\w/.test(behind)) || IS_FILM.test(text.slice(0, end))
    const described = behind ? 0 : describedBehind(text.slice(end), film)
    return { film, end: end + behind.length, isCalledFilm, isCalledOne, described }
  }
  return undefined
}
