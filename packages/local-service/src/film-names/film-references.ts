import { isSmallWord, NUMBER_WORDS, stemOf, tellingStemsIn } from '../english/words.ts'
import { FILM_NOUN } from './film-nouns.ts'
import { type Film, isNameOf, isNumbered, nameOf } from './film.ts'

/** What is only called so as long as nothing was made of it: "the second clip" may be a result. */
const ANY = '(?:clips?|parts?|ones?|scenes?|bits?|pieces?)'
const NOUN = `(?:${FILM_NOUN}|${ANY})`

export const FILM_ORDINALS = ['first', 'second', 'third', 'fourth', 'fifth', 'sixth', 'seventh']
const ORDINALS = [...FILM_ORDINALS, 'eighth', 'ninth', 'tenth', 'last', 'middle']
const NUMBER = String.raw`\d{1,2}|${NUMBER_WORDS.slice(1).join('|')}`
const numberOf = (word: string): number => Number(word) || NUMBER_WORDS.indexOf(word.toLowerCase())

/** "The second half" is a part of a film, and "the last 10 seconds" are, too. */
const BY_PLACE = new RegExp(
  String.raw`^(?:very )?(?:(?<ordinal>${ORDINALS.join('|')}|final)|(?<digit>\d{1,2})(?:st|nd|rd|th))(?: (?<count>${NUMBER}))?(?: (?<noun>${NOUN})\b|(?= *(?:$|[.,;!?&\n]|(?:and|or|but|please|instead|out|in|back|again|before|after|first|last|too|as|is|should|comes?|goes|can|only|to|at)\b)))`,
  'i',
)
const BY_NUMBER = new RegExp(
  String.raw`^(?:(?<noun>${NOUN}) )?(?:number |no\.? |nr\.? |#)?(?<from>\d{1,2})(?: ?(?:-|–|to) ?(?<to>\d{1,2}))?\b(?![:.]\d|%| ?(?:${NOUN}|credits?|s|secs?|seconds?|m|mins?|minutes?|hours?|more|from|about|for|of(?! course))\b)`,
  'i',
)
const OTHERS = new RegExp(
  String.raw`^(?:others?|rest|remaining)(?: (?:${NUMBER}))?(?: (?<noun>${NOUN}))?\b(?! of\b)`,
  'i',
)
/** What comes with a message */
const ADDED = new RegExp(
  String.raw`^(?:(?:this|these|that|new|newest|latest)(?: new)?(?: (?:${NUMBER}))?(?: ${NOUN})\b|(?:these|those) (?:${NUMBER})\b|(?:this|these)\b(?! (?!instead|too|as well|first|last)\p{L})|(?:it|him|her|them)(?= (?:before|after|first|last|at|in)\b))`,
  'iu',
)
const ARTICLE = /^(?:the|my|our|your|that) /i

const CALLED = new RegExp(String.raw`^(?!takes? )${FILM_NOUN} `, 'i')
const HAS_FILM = new RegExp(String.raw`\b${FILM_NOUN}\b`, 'i')
/** "IMG_2041" and "ep12" are no words that anybody says. */
const OF_FILE = /\p{L}[_-]?\d|_/u
const NAME = /^[\p{L}\p{N}'’]+(?:[ _-]+[\p{L}\p{N}'’]+){0,7}/u
const BEHIND_NAME = new RegExp(
  String.raw`^(?:\.\w{3,4}\b)?["”»]?(?: (?:${FILM_NOUN}|one|file)\b)?`,
  'i',
)

/** Films where a text begins with their names or places, and how much of the text that takes. */
export type Reference = {
  films: Film[]
  end: number
  /** Whether the words can mean nothing else. */
  isCalledFilm: boolean
  /** It is called so, or has these words in its name. */
  isName?: boolean
  /** It is called just so. */
  isWholeName?: boolean
  /** It came with these words. */
  isAdded?: boolean
}

/** The films that words may mean, in the order in which people count them */
export type Counted = {
  films: Film[]
  /** All that may be named, where not all of them are counted */
  all?: Film[]
  /** Those that came with the words */
  added?: Film[]
  /** Those that were named before */
  named?: Film[]
  /** Those that came before the last ones, and these; "the old ones" are clips of the former. */
  ages?: { earlier: Film[]; latest: Film[] }
  /** "The second video" may be a clip that was made of them. */
  hasClips?: boolean
}

const isFilmWord = (noun = '', { hasClips }: Counted): boolean =>
  new RegExp(`^${FILM_NOUN}$`, 'i').test(noun) && !(hasClips && /^videos?$/i.test(noun))

function byPlace(text: string, counted: Counted): Reference | undefined {
  const { films } = counted
  const found = BY_PLACE.exec(text)
  if (!found) return undefined
  const { ordinal = '', digit, count = '1', noun } = found.groups!
  const many = numberOf(count)
  const isLast = /^(?:last|final)$/i.test(ordinal)
  const start = isLast
    ? films.length - many
    : /^middle$/i.test(ordinal)
      ? Math.floor((films.length - many) / 2)
      : (digit ? Number(digit) : ORDINALS.indexOf(ordinal.toLowerCase()) + 1) - 1
  const meant = films.slice(Math.max(0, start), start + many)
  return meant.length === many
    ? { films: meant, end: found[0].length, isCalledFilm: isFilmWord(noun, counted) }
    : undefined
}

function byNumber(text: string, counted: Counted): Reference | undefined {
  const { films, all = films } = counted
  const found = BY_NUMBER.exec(text)
  if (!found) return undefined
  const { noun, from, to = from } = found.groups!
  // "Episode 12", though it is the second one here, and "only 42" of "IMG_2042"
  const isCalled = noun !== undefined || Number(from) > Math.max(9, films.length)
  const called = isCalled ? all.filter((film) => isNumbered(film, from!)) : []
  // "Only 3", of which 2 are left
  const [meant] = [films, all]
    .map((each) => (called.length === 1 ? called : each.slice(Number(from) - 1, Number(to))))
    .filter(({ length }) => length === Number(to) - Number(from) + 1)
  return Number(from) > 0 && meant
    ? {
        films: meant,
        end: found[0].length,
        isCalledFilm: isFilmWord(noun, counted) || (!noun && called.length === 1),
      }
    : undefined
}

function byName(text: string, { films, all = films }: Counted): Reference | undefined {
  const words = [...(NAME.exec(text)?.[0] ?? '').matchAll(/[\p{L}\p{N}'’]+/gu)]
  if (isSmallWord(words[0]?.[0].toLowerCase() ?? '')) return undefined
  for (const { 0: word, index } of words.toReversed()) {
    const end = index + word.length
    const stems = tellingStemsIn(text.slice(0, end).replaceAll('_', ' '))
    const named = all.filter((each) => isNameOf(stems, each))
    const isRepeated = new Set(stems).size < stems.length
    // "Luna" may be two films, but what all are called names none.
    const isClear = named.length === 1 || (named.length > 0 && named.length < all.length)
    if (!isClear || isRepeated || stems.at(-1) !== stemOf(word)) continue
    const [behind] = BEHIND_NAME.exec(text.slice(end))!
    const name = text.slice(0, end)
    const isCalledFilm = /\w/.test(behind) || OF_FILE.test(name) || HAS_FILM.test(name)
    const isWholeName =
      named.length === 1 &&
      tellingStemsIn(nameOf(named[0]!).replaceAll('_', ' ')).length === stems.length
    return { films: named, end: end + behind.length, isCalledFilm, isName: true, isWholeName }
  }
  return undefined
}

function byRest(text: string, counted: Counted): Reference | undefined {
  const { films, named = [] } = counted
  const found = OTHERS.exec(text)
  const rest = films.filter((film) => !named.includes(film))
  const isClear = found && named.length > 0 && rest.length > 0
  return isClear
    ? { films: rest, end: found[0].length, isCalledFilm: isFilmWord(found.groups?.noun, counted) }
    : undefined
}

/** "Both episodes" of many are the last ones. */
const BOTH = new RegExp(
  String.raw`^both(?: of)?(?: (?:the|my|our|these|those))? (?:${FILM_NOUN}|weeks?)\b`,
  'i',
)

function byPair(text: string, { films }: Counted): Reference | undefined {
  const found = BOTH.exec(text)
  return found ? { films: films.slice(-2), end: found[0].length, isCalledFilm: true } : undefined
}

const AGE = new RegExp(
  String.raw`^(?:(?<earlier>last (?:week|month|time)|yesterday|(?:old|older|earlier|previous)(?: ${FILM_NOUN}\b|(?= (?:ones?|clips?)\b)))|(?:this week|today|(?:new|newest|latest|current) ${FILM_NOUN})\b)`,
  'i',
)

/** "Last week's", "the latest episode" */
function byAge(text: string, { ages }: Counted): Reference | undefined {
  const found = ages && AGE.exec(text)
  const films = found?.groups?.earlier ? ages!.earlier : (ages?.latest ?? [])
  return found && films.length > 0 ? { films, end: found[0].length, isCalledFilm: true } : undefined
}

function byArrival(text: string, { added = [] }: Counted): Reference | undefined {
  const found = added.length > 0 && ADDED.exec(text)
  return found
    ? { films: added, end: found[0].length, isCalledFilm: true, isAdded: true }
    : undefined
}

/** The film, or the films, that a text begins with: "the second video", "take 3", "the interview". */
export function filmsAt(text: string, counted: Counted): Reference | undefined {
  const arrived = byArrival(text, counted)
  if (arrived) return arrived
  const start = ARTICLE.exec(text)?.[0].length ?? 0
  const words = text.slice(start).replace(/^["“«]/, '')
  const skipped = text.length - words.length
  for (const read of [byArrival, byAge, byPair, byName, byPlace, byNumber, byRest]) {
    const found = read(words, counted)
    if (found) return { ...found, end: skipped + found.end }
  }
  // "Level A2", "episode Berlin"
  const [noun = ''] = CALLED.exec(words) ?? []
  const named = noun && byName(words.slice(noun.length), counted)
  return named
    ? { ...named, end: skipped + noun.length + named.end, isCalledFilm: true }
    : undefined
}
