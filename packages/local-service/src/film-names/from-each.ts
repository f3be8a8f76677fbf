import { shapeIn } from '../requests/words/looks.ts'
import { FILM_WORD, filmWordOf } from './film-words.ts'
import { type Film, FILM, KIND } from './film.ts'
import { CLIPS, COUNT, numberOf } from './naming.ts'

const FILMS = `(?:${FILM}|${KIND})s?`
/** "The two interviews", but "a square one of each of them" is one of each clip. */
const ALL_FILMS = `(?:(?:the|my|our|your|these|those) )?(?:${COUNT} )?${FILMS}`
/** Who tells a film is what people call it by. */
const TELLERS =
  '(?:guys?|persons?|people|speakers?|guests?|man|men|woman|women|lad(?:y|ies)|girls?|interviewees?)'
const FROM_EACH = String.raw`(?:from|out of) (?:each|both|every)(?: one)?(?: ${FILMS}| ${TELLERS}| of (?:them|these|those|${ALL_FILMS}|the ${COUNT}))?`
const EACH = String.raw`(?:${FROM_EACH}|of (?:each|both|every)(?: ${FILMS}| of ${ALL_FILMS})|(?:per|in (?:each|both)) ${FILMS})\b`
/** "Thirty seconds per video" counts no clips. */
const UNIT = '(?:s|secs?|seconds?|mins?|minutes?|credits?|from|and|about)'
const COUNTED = String.raw`(?:an?(?:other)?|${COUNT})(?: (?!${UNIT}\b)[\p{L}-]+){0,3}?`
/** "One about love from each film", but not "the one about love" */
const TOLD = new RegExp(
  String.raw`(?<!\b(?:the|that|this) )\b(${COUNTED}) about ((?: ?(?!${UNIT}\b|Film)[\p{L}'’-]+){1,4}?) ${EACH}`,
  'giu',
)
const SINGLE = String.raw`(?:the|your)(?: (?!${UNIT}\b)[\p{L}-]+){0,2} ${CLIPS}`
const BEHIND = new RegExp(String.raw`\b(${COUNTED}|${SINGLE}) ${EACH}(?: each\b)?`, 'giu')
const BEFORE = new RegExp(String.raw`\b${EACH}[,:]? (${COUNTED} ${CLIPS}|${SINGLE})\b`, 'giu')
/** "One each from the talk and the tour" */
const OF_BOTH = new RegExp(
  String.raw`\b(${COUNTED}) each about (${FILM_WORD.source}) and (?:about )?(${FILM_WORD.source})`,
  'giu',
)

const FURTHER = String.raw`(?:another(?: one)?|(?:an?|${COUNT})(?: (?:more|clips?|ones?|short|new))*)`
const TOO = '(?:as well|too|also)'
const ANY_FILM = FILM_WORD.source
/** "One more from the talk and from the tour, too" */
const LIKEWISE = new RegExp(
  String.raw`\b(${FURTHER}) about (${ANY_FILM}),? and (?:also )?about (${ANY_FILM}),? ${TOO}\b`,
  'giu',
)
/** "For the talk I would like one more, and for the tour as well" */
const LIKEWISE_BEFORE = new RegExp(
  String.raw`\babout (${ANY_FILM})(?: \p{L}+)?,? (?:i|we)\b[^.,;:!?]*? (${FURTHER}),? and (?:also )?(?:about|for) (${ANY_FILM}),? ${TOO}\b`,
  'giu',
)

/** "One upright and one wide" */
const ONE = String.raw`(?<!\p{L})(?:an?|${COUNT})(?: (?!(?:${UNIT}|of|per|in|for)\b)[\p{L}\d:-]+){1,3}?`
const LIST = new RegExp(
  String.raw`(?<list>${ONE}(?:(?:, |,? (?:and|plus|&) )${ONE})+)(?:(?<behind> ${EACH})|(?: of each\b)?(?= *(?:$|[.,;!?)\n]|(?:please|each)\b)))`,
  'iu',
)
const ITEMS = /, |,? (?:and|plus|&) /i
const BEFORE_LIST = new RegExp(String.raw`\b${EACH}[,:]? $`, 'iu')
const OF_EACH = new RegExp(
  String.raw`\b(an?|${COUNT})(?: (?!${UNIT}\b)[\p{L}-]+){0,3}? ${EACH}`,
  'iu',
)

/** "Two from each film, one upright and one wide": these are the two, and those of every other film look so, too. */
function withShapesOfEach(text: string, films: Film[]): string {
  const { 0: words = '', index = 0, groups: { list = '', behind } = {} } = LIST.exec(text) ?? {}
  const items = list.split(ITEMS)
  if (!items.every(shapeIn)) return text
  const [before, after] = [text.slice(0, index), text.slice(index + words.length)]
  const sum = items.reduce((all, item) => all + numberOf(item.split(' ')[0]!), 0)
  const [, each] = OF_EACH.exec(before) ?? []
  const all = films.map(() => list).join(', ')
  if (each) return numberOf(each) === sum ? `${before}${all}${after}` : text
  if (behind) return `${before}${sum} clips${behind}, ${all}${after}`
  return BEFORE_LIST.test(before) ? `${before}${sum} clips, ${all}${after}` : text
}

/** "One joined clip per talk" is put together of the clips that each film has. */
const JOINING = /\b(?:joined|merged|combined|together|back to back|in(?:to)? one)\b/i
const SENTENCES = /(?<=[.!?])(?=\s)/

/** "One more from each film", "2 clips from both", "from every episode the funniest bit" */
export const withEachFilm = (text: string, films: Film[]): string =>
  text
    .split(SENTENCES)
    .map((each) => (JOINING.test(each) ? each : withClipsOfEach(each, films)))
    .join('')

function withClipsOfEach(text: string, films: Film[]): string {
  const ofAll = (_: string, clips: string): string =>
    films.map(({ mediaId }) => `${clips} about ${filmWordOf(mediaId)}`).join(' and ')
  const ofAllTold = (_: string, clips: string, topic: string): string =>
    films.map(({ mediaId }) => `${clips} about ${topic} of ${filmWordOf(mediaId)}`).join(' and ')
  return withShapesOfEach(text, films)
    .replaceAll(TOLD, ofAllTold)
    .replaceAll(BEHIND, ofAll)
    .replaceAll(BEFORE, ofAll)
    .replaceAll(OF_BOTH, '$1 about $2 and $1 about $3')
    .replaceAll(LIKEWISE, '$1 about $2 and $1 about $3')
    .replaceAll(LIKEWISE_BEFORE, '$2 about $1 and $2 about $3')
}
