import { NUMBER_WORDS } from '../../../english/numbers-said.ts'
import { FILM_WORD, filmWordsIn } from '../../../film-names/film-words.ts'
import { CLIPS, numberOf } from '../../../film-names/naming.ts'

/** So many clips of a film, by its word */
export type FilmShare = { film: string; count: number }

/** The films of which a message wants new clips */
export type FilmsSaid = {
  shares: FilmShare[]
  /** What it says of these clips and of all others, and what it says of others alone */
  left: string
  beside: string
  /** "The new one should be from there" orders none. */
  isOrder: boolean
  /** It tells from where those are to be that are planned, and wants no further ones. */
  isOfPlanned: boolean
}

export const COUNT = String.raw`(?:\d+|an?(?:other)?|${NUMBER_WORDS.join('|')})`
const ITEM = new RegExp(
  String.raw`\b(?:another )?(?<count>${COUNT}|the)(?<words>(?: [\p{L}-]+){0,4}?) about (?<film>${FILM_WORD.source})(?! ones?\b)`,
  'giu',
)
/** "One from there should be the lion", where all have been counted */
const AMONG = new RegExp(String.raw`\b(${COUNT}) about ${FILM_WORD.source}(?! ones?\b)`, 'giu')
const OF_THEM = /^ of (?:them|these|those)$/i
const JOINT = /^,? (?:and |plus |& )?$/
const MORE = '(?:more|new|others?|further|extra)'
const COUNTED = String.raw`(?: ${MORE}|(?: (?!${MORE} )\p{L}+)? ${CLIPS})`
/** "Two more, one from each", but not "the first two wide, one from each" */
const TOTAL = new RegExp(
  String.raw`(?<!\b(?:first|last|the|these|those) )\b(?<total>${COUNT})${COUNTED}*(?:,? please)?[,.:–-]? *$`,
  'iu',
)
/** "3 more, square ones: two from the talk and one from the tour" */
const TOTAL_OF_THESE = new RegExp(
  String.raw`(?<!\b(?:first|last|the|these|those) )\b(?<total>${COUNT})${COUNTED}+\b[^.!?]*$`,
  'iu',
)
/** "And from the talk please the goat": whoever has counted the clips of a film names one of these. */
const NAMED_OF = new RegExp(
  String.raw`(?<=[,.;:!?] |\band )about (${FILM_WORD.source})(?:,? (?:please|pls))?:? (?=(?:the|my|our|his|her|their|one)\b)`,
  'gu',
)
/** "And from the tour just the one with the dog": one more, whose film is told with it */
const ONE_NAMED = new RegExp(
  String.raw`(?<=[,.;:!?] |\band )about (${FILM_WORD.source})(?:,? (?:please|pls|just|only|maybe))* the (?:one|story|clip) (?:with|about|where|of) `,
  'gu',
)
const FILM_NAMED = new RegExp(String.raw` (?:about|of) ${FILM_WORD.source}`, 'g')
/** "That's three from the talk and only one from the tour": how it is, and not how it is to be */
const STATED = new RegExp(
  String.raw`(?<=^|[.!?]\s+)(?:\p{L}+,? ){0,2}(?:(?:that|there|it)['’]?s|(?:that|it) (?:is|was)|there are|(?:you|i)(?:['’]ve)? (?:gave|got|have|made)) [^.!?]*${FILM_WORD.source}[^.!?]*[.!?]*\s*`,
  'giu',
)
const SINGULAR = new RegExp(String.raw`\b${CLIPS.replace(/s\?$/, '')}$`, 'i')

/** "4 funny clips", of "2 funny ones" and as many of another film; where there are some, they are further ones. */
function counted({ count, words }: Record<string, string>, sum: number, isThere: boolean): string {
  const things = words!.replace(SINGULAR, '$&s') || ' clips'
  if (/^the$/i.test(count!)) return `the ${sum}${things}`
  const isMore = (isThere || /^another$/i.test(count!)) && !/\bmore\b/i.test(words!)
  return `${sum}${isMore ? ' more' : ''}${things}`
}

/** "The new one from the talk", "the funniest from the tour", but not "the live evening from the fire station" */
const OF_CLIPS = new RegExp(String.raw`^$| (?:new|best|most \p{L}+|\p{L}+est|${CLIPS})$`, 'iu')
const isOfClips = ({ groups }: RegExpExecArray): boolean =>
  !/^the$/i.test(groups!.count!) || OF_CLIPS.test(groups!.words!)

/** The films that are counted one after the other: "one of them about the lion" behind these says what they tell. */
function listIn(text: string): RegExpExecArray[] {
  const all = [...text.matchAll(ITEM)].filter(isOfClips)
  const films = all.map(({ groups }) => groups!.film)
  const end = all.findIndex(({ index }, at) => {
    const last = all[at - 1]
    const isNext = !last || JOINT.test(text.slice(last.index + last[0].length, index))
    return !isNext || films.indexOf(films[at]) < at
  })
  const isFurther = all.slice(end).some(({ 0: words }) => /\b(?:another|more)\b/i.test(words))
  return end > 1 && !isFurther ? all.slice(0, end) : end < 0 ? all : []
}

/** "2 funny ones from this film, and 2 from that", "two more, one of them from this film": so many of each, and what is wanted of all */
export function filmsListedIn(message: string, isThere: boolean): FilmsSaid | undefined {
  const text = message.replaceAll(STATED, '')
  const items = listIn(text)
  const groups = items.map((item) => item.groups!)
  const shares = groups.map(({ film, count }): FilmShare => ({
    film: film!,
    count: numberOf(count!),
  }))
  const [first, ...others] = groups
  const last = items.at(-1)
  const rest = last ? text.slice(last.index + last[0].length) : ''
  const named = [...rest.matchAll(ONE_NAMED)].filter(
    ([, film]) => !shares.some((share) => share.film === film),
  )
  shares.push(...named.map(([, film]): FilmShare => ({ film: film!, count: 1 })))
  const isAll = items.length > 1 || filmWordsIn(text).length === items.length + named.length
  const isAlike = others.every(({ words }) => words === '' || words === first!.words)
  if (!first || !isAll || !isAlike) return undefined
  const sum = shares.reduce((all, { count }) => all + count, 0)
  const start = items[0]!.index
  // "From the live evening in the fire station I'd like two" has named it before it counts its clips.
  const before = text.slice(0, start).replaceAll(FILM_NAMED, '')
  const behind = rest
    .replaceAll(ONE_NAMED, 'one of them about ')
    .replaceAll(AMONG, '$1 of them')
    .replaceAll(NAMED_OF, (words, film: string) =>
      shares.some((share) => share.film === film) ? '' : words,
    )
  const total = TOTAL.exec(before)?.groups?.total
  const isOfThem = OF_THEM.test(first.words!)
  const ofThese = TOTAL_OF_THESE.exec(before)?.groups?.total
  const isPart =
    (total !== undefined && numberOf(total) >= sum) ||
    (ofThese !== undefined && others.length > 0 && numberOf(ofThese) === sum)
  if (shares.length === 1 && !isPart && !isOfThem) return undefined
  // "3 more: two funny ones from the talk, one from the tour" are counted, and are to be funny.
  const kind = isOfThem || !first.words ? '' : `,${first.words}`
  const left =
    isPart || isOfThem
      ? `${kind ? before.replace(/[\s,.:–-]+$/, '') : before}${kind}${behind}`
      : `${before}${counted(first, sum, isThere)}${behind}`
  return {
    shares,
    left,
    beside: `${before}${behind}`,
    isOrder: true,
    isOfPlanned: isOfThem && !isPart,
  }
}
