import { NUMBER_WORDS } from '../english/numbers-said.ts'
import { tellingStemsIn } from '../english/words.ts'
import { filmAt, filmDescribed, type Found } from './film-at.ts'
import { filmWordOf } from './film-words.ts'
import { type Film, FILM, KIND } from './film.ts'
import { BARE, isContrasted, isPlaceMeant } from './films-placed.ts'
import { withEachFilm } from './from-each.ts'
import { withClipsSpelt, withPartsSpelt } from './named-by-film.ts'
import { CLIPS, COUNT, isTaken, type Naming } from './naming.ts'

/** Where somebody says which film to take something from, or to leave alone, or speaks of it at all */
const SPEAKING = new RegExp(
  String.raw`(?:(?<taking>\b(?:from|out of|(?:only )?(?:use|using))|(?<=\b(?:${CLIPS}|${COUNT}|more) )of|(?<=(?:^|[.;!?] )(?:and |but )?)for(?= [^,.;:!?]+[,:])|(?<=, and )for(?= [^,.;:!?]+ (?:as well|too)\b))|\b(?<left>skip|without|except|ignore|leave out)) (?:(?:the|my|our|that) )?["“«]?|\b(?:the|my|our|that) ["“«]?|["“«]|(?<!\ban? )\b(?=${BARE})`,
  'giu',
)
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
/** "Two funny clips from", but not "the joke from" */
const CLIPS_OF = new RegExp(
  String.raw`\b(?:\d+|an?|another|more|${NUMBER_WORDS.join('|')})(?:(?: \p{L}+){0,3} ${CLIPS})? $`,
  'iu',
)
/** "From this one", where a film has just come, and "clips from it", where one was named */
const POINTING =
  /\b(?:from|out of) (?:(this)(?: (?:one|film|video))?|it|that one)\b(?! \p{L}+ (?:on|onwards))/giu

/** Whether it speaks of that film, and of nothing in it: "without the dogs" may be about any dogs. */
function isMeant(found: Found, naming: Naming, known: { named?: Film; asked?: Film }): boolean {
  const { taking, left, before, name, behind } = naming
  if (found.placed) return isPlaceMeant(found.placed, naming, known)
  const isQuoted = /["“«]$/.test(before) && /["”»]$/.test(name)
  if (isTaken(naming) || isQuoted) return true
  if (found.isCalledOne && isContrasted(found.film, naming, known)) return true
  if (taking ?? left) return found.isCalledFilm || found.isCalledOne === true
  // "First the ferry captain, 2 clips" names who speaks there.
  const isWhole = tellingStemsIn(name).length > 1 && /^\s*(?:[,.;:!?]|$)/.test(behind)
  const isMissed = /^ (?:left out|missing)\b/i.test(behind)
  return found.isCalledFilm || ((isWhole || isMissed) && !found.isCalledOne)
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
  { asked, shown }: { asked?: Film; shown?: Film },
): { spelt: string; named?: Film } {
  let [spelt, at, named]: [string, number, Film | undefined] = ['', 0, undefined]
  let isTaking = false
  for (const { 0: opening, index, groups = {} } of text.matchAll(SPEAKING)) {
    const start = index + opening.length
    if (index < at) continue
    const mayDescribe = groups.taking !== undefined && CLIPS_OF.test(text.slice(0, index))
    const found: Found | undefined =
      filmAt(text.slice(start), films, named ?? shown ?? asked) ??
      (mayDescribe ? filmDescribed(text.slice(start), films) : undefined)
    if (!found) continue
    const end = start + found.end + (groups.taking ? (found.described ?? 0) : 0)
    const [name, behind] = [text.slice(start, end), text.slice(end)]
    const { taking, left } = groups
    const naming = { taking, left, name, behind }
    const before = text.slice(0, taking ? index : start)
    // "From the first and the last talk"
    const isBoth: boolean =
      isTaking && found.isCalledFilm && /^,? and $/i.test(text.slice(at, index))
    if (!isBoth && !isMeant(found, { ...naming, before }, { named, asked })) continue
    spelt += text.slice(at, index)
    const { link, isWithin } = linkOf({ ...naming, before: spelt })
    if (isWithin) spelt = spelt.replace(/,?(?: (?:only|just|but))? $/i, ' ')
    spelt += [link, filmWordOf(found.film.mediaId)].filter(Boolean).join(' ')
    at = end
    named = found.film
    isTaking = taking !== undefined || isBoth
  }
  return { spelt: spelt + text.slice(at), named }
}

/** "2 from the talk and 2 from the wedding", of two films */
const OF_KIND = new RegExp(String.raw`\b(?:from|out of) the ${KIND}\b(?= and\b|(?! \p{L}))`, 'giu')

/** "That's the wrong episode" wants the other one. */
const WRONG = new RegExp(String.raw`\b(?:the )?wrong (?:${FILM}|${KIND})\b`, 'i')

/** What only points at a film: one that has come with the message, one that it names, or the other one */
function withPointedFilms(
  text: string,
  films: Film[],
  { named, added, shown }: { named?: Film; added?: Film; shown?: Film },
): string {
  const about = ({ mediaId }: Film): string => `about ${filmWordOf(mediaId)}`
  const spelt = text.replaceAll(POINTING, (words, isThis) => {
    const film = isThis ? added : named
    return film ? about(film) : words
  })
  const ofEach = withEachFilm(spelt, films)
  const known = named ?? shown
  const [other, ...others] = films.filter((film) => film !== known)
  if (!known || !other || others.length > 0) return ofEach
  return named
    ? ofEach.replaceAll(OF_KIND, about(other))
    : ofEach.replace(WRONG, filmWordOf(other.mediaId))
}

/**
 * The messages of somebody who has several films, so that whoever reads them knows which are meant: each
 * has one word there, by whatever people call it. `added` is one that came with the message, and `shown` the
 * only one of which the plan before it has new clips.
 */
export function createFilmSpelling(
  films: Film[],
): (text: string, added?: Film, shown?: Film) => string {
  let asked: Film | undefined
  return (text, added, shown) => {
    if (films.length < 2) return text
    const { spelt, named } = withFilmWords(text, films, { asked, shown })
    asked = named ?? asked
    const whole = withPointedFilms(spelt, films, { named, added, shown })
    return withClipsSpelt(withPartsSpelt(whole, films), films)
  }
}
