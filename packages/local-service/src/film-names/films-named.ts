import { NUMBER_WORDS } from '../english/numbers-said.ts'
import { tellingStemsIn } from '../english/words.ts'
import { BY_PLACE, filmAt, type Found } from './film-at.ts'
import { filmWordOf } from './film-words.ts'
import { type Film, KIND } from './film.ts'
import { withClipsSpelt, withPartsSpelt } from './named-by-film.ts'

const CLIPS = '(?:clip|short|reel|moment|highlight|bit|one)s?'
const COUNT = String.raw`(?:\d+|${NUMBER_WORDS.join('|')})`
/** Where somebody says which film to take something from, or to leave alone, or speaks of it at all */
const SPEAKING = new RegExp(
  String.raw`(?:(?<taking>\b(?:from|out of|(?:only )?(?:use|using))|(?<=\b(?:${CLIPS}|${COUNT}|more) )of)|\b(?<left>skip|without|except|ignore|leave out)) (?:(?:the|my|our|that) )?["“«]?|\b(?:the|my|our|that) ["“«]?|["“«]`,
  'giu',
)
const FROM = /^(?:from|out of)\b/i
const OF_COUNT = new RegExp(String.raw`\b(?:${COUNT}|more) $`, 'i')
/** "Don't leave out the interview", "why do you skip it?" */
const REFUSING = /(?:n['’]?t|\bnot|\bnever|\bwhy\b[^.!?]*) $/i
const TOPIC = /\b(?:about(?! Film[A-Z])|where|when)\b/i
/** "The sheep + the fog from the interview" */
const ADDED = /(?:\+|&) ?(?:the )?\p{L}+ $/u
/** "One about dogs and two from the interview" */
const COUNTED = new RegExp(
  String.raw`\b(?:\d+|an?|another|more|nothing|none|rest|${NUMBER_WORDS.join('|')})(?: more)?(?: ${CLIPS})? $`,
  'i',
)
/** "From this one", where a film has just come, and "clips from it", where one was named */
const POINTING =
  /\b(?:from|out of) (?:(this)(?: (?:one|film|video))?|it|that one)\b(?! \p{L}+ (?:on|onwards))/giu

/** A place where a message may name a film, with what it says there */
type Naming = { taking?: string; left?: string; before: string; name: string; behind: string }

/** Whether it speaks of that film, and of nothing in it: "without the dogs" may be about any dogs. */
function isMeant(found: Found, { taking, left, before, name, behind }: Naming): boolean {
  const isTaken = taking && (FROM.test(taking) || OF_COUNT.test(before))
  const isQuoted = /["“«]$/.test(before) && /["”»]$/.test(name)
  if (isTaken || isQuoted) return true
  if (taking ?? left) return found.isCalledFilm || found.isCalledOne === true
  // "The second video" may be a clip, but "first the ferry captain, 2 clips" names who speaks there.
  const isClip = /\bvideo$/i.test(name) && BY_PLACE.test(name)
  const isWhole = tellingStemsIn(name).length > 1 && /^\s*(?:[,.;:!?]|$)/.test(behind)
  const isMissed = /^ (?:left out|missing)\b/i.test(behind)
  return (found.isCalledFilm && !isClip) || ((isWhole || isMissed) && !found.isCalledOne)
}

/** What stands before a film's word, so that whoever reads it knows what it is named for */
function linkOf({ taking, left, before }: Naming): { link?: string; isWithin?: boolean } {
  if (left) return { link: REFUSING.test(before) ? left : 'nothing about' }
  // "About bread, only from the interview" is about bread, and only there.
  const isWithin = (TOPIC.test(before) || ADDED.test(before)) && !COUNTED.test(before)
  return taking ? { link: isWithin ? 'of' : 'about', isWithin } : {}
}

/** A message with one word for each film that it names. */
function withFilmWords(
  text: string,
  films: Film[],
  latest?: Film,
): { spelt: string; named?: Film } {
  let [spelt, at, named]: [string, number, Film | undefined] = ['', 0, undefined]
  for (const { 0: opening, index, groups = {} } of text.matchAll(SPEAKING)) {
    const start = index + opening.length
    const found: Found | undefined =
      index < at ? undefined : filmAt(text.slice(start), films, named ?? latest)
    if (!found) continue
    const end = start + found.end + (groups.taking ? (found.described ?? 0) : 0)
    const [name, behind] = [text.slice(start, end), text.slice(end)]
    const { taking, left } = groups
    const naming = { taking, left, name, behind }
    if (!isMeant(found, { ...naming, before: text.slice(0, taking ? index : start) })) continue
    spelt += text.slice(at, index)
    const { link, isWithin } = linkOf({ ...naming, before: spelt })
    if (isWithin) spelt = spelt.replace(/,?(?: (?:only|just|but))? $/i, ' ')
    spelt += [link, filmWordOf(found.film.mediaId)].filter(Boolean).join(' ')
    at = end
    named = found.film
  }
  return { spelt: spelt + text.slice(at), named }
}

/** "One more from each film", "2 clips from both" */
const OF_EACH = new RegExp(
  String.raw`\b((?:an(?:other)?|${COUNT})(?: more)?(?: ${CLIPS})?) (?:(?:from|out of) (?:each|both)(?: (?:film|video)s?| of (?:them|these|those|(?:the|my) (?:film|video)s))?|of (?:each|both) (?:film|video)s?)\b`,
  'giu',
)
/** "2 from the talk and 2 from the wedding", of two films */
const OF_KIND = new RegExp(String.raw`\b(?:from|out of) the ${KIND}\b(?= and\b|(?! \p{L}))`, 'giu')

/** What only points at a film: one that has come with the message, one that it names, or the other one */
function withPointedFilms(text: string, films: Film[], named?: Film, added?: Film): string {
  const about = ({ mediaId }: Film): string => `about ${filmWordOf(mediaId)}`
  const spelt = text.replaceAll(POINTING, (words, isThis) => {
    const film = isThis ? added : named
    return film ? about(film) : words
  })
  const ofEach = spelt.replaceAll(OF_EACH, (_, clips) =>
    films.map((film) => `${clips} ${about(film)}`).join(' and '),
  )
  const [other, ...others] = films.filter((film) => film !== named)
  return named && other && others.length === 0 ? ofEach.replaceAll(OF_KIND, about(other)) : ofEach
}

/**
 * The messages of somebody who has several films, so that whoever reads them knows which are meant: each
 * has one word there, by whatever people call it. `added` is one that came with the message.
 */
export function createFilmSpelling(films: Film[]): (text: string, added?: Film) => string {
  let latest: Film | undefined
  return (text, added) => {
    if (films.length < 2) return text
    const { spelt, named } = withFilmWords(text, films, latest)
    latest = named ?? latest
    const whole = withPointedFilms(spelt, films, named, added)
    return withClipsSpelt(withPartsSpelt(whole, films), films)
  }
}
