import { type Mention, mentionsIn } from '../../film-names/film-mentions.ts'
import { type Film, idsOf } from '../../film-names/film.ts'
import { namesOneFilm, wantsOneFilm } from '../changes/joining-words.ts'
import { ofEachFilm } from '../changes/per-film.ts'
import type { Facts } from '../facts.ts'
import { placesAbout, withNames } from '../message/named-clips.ts'
import type { Wish } from '../wish.ts'
import { wishForFilms } from './films-wanted.ts'
import { resultSpokenOf } from './one-result.ts'
import { areAllNamed } from './planned-films.ts'
import { withoutFilm } from './text-without-film.ts'
import { isMade, speakingOf, together, wishesIn } from './wishes-in-chat.ts'

/** The films of the last wish, and of the one before, by when they came */
function agesIn(all: Wish[], films: Film[]) {
  const filmsOf = ({ sent = [] }: Wish): Film[] =>
    films.filter(({ mediaId }) => sent.includes(mediaId))
  const batches = all.map(filmsOf).filter(({ length }) => length > 0)
  const atOf = (batch: Film[]): number => films.indexOf(batch.at(-1)!)
  const [latest, ...others] = batches.toSorted((one, other) => atOf(other) - atOf(one))
  const earlier = others.find((batch) => !latest!.includes(batch[0]!))
  return latest && earlier ? { latest, earlier } : undefined
}

/** What is said of topics names no film: "one about the interview". */
const isTopic = (text: string, { start }: Mention): boolean =>
  /\b(?:about|on|where|when|with) (?:the |my |our )?$/i.test(text.slice(0, start))

/** "Make the second video shorter", but "the second video's clips" and "from the second video" */
const isResult = (text: string, { start, end }: Mention): boolean =>
  /\bvideos?$/i.test(text.slice(start, end)) &&
  !/^['’]/.test(text.slice(end)) &&
  !/\b(?:of|from|in) (?:the |my )?$/i.test(text.slice(0, start))

/** "Make last week's square", of films that came before those which a message brings; but not "like last week's" */
const isOfOwner = (text: string, { start, end }: Mention): boolean =>
  /^['’]s\b/.test(text.slice(end)) && !/\b(?:as|like|than) $/i.test(text.slice(0, start))

/** "Mrs Lee would love one more", of "Mrs Lee interview", where no clip is about her */
function isPartOfName(text: string, mention: Mention, all: Wish[], facts: Facts): boolean {
  const { isName, films, start, end } = mention
  const words = text.slice(start, end)
  const isAbout = (wish: Wish): boolean =>
    isMade(wish) && placesAbout(words, withNames(wish.results!, facts)).length > 0
  const isTelling = /\p{Lu}|\p{L}{4}|\d/u.test(words)
  return isName === true && films.length === 1 && isTelling && !all.some(isAbout)
}

/** "One film of everything", "now all in one" */
const EVERYTHING = /\beverything\b|\ball (?:of (?:it|them) )?in(?:to)? one\b/i

/** A chat as whoever writes a message sees it, and what the message says beside that */
type Spoken = { wish: Wish; text: string }

/** What is said of one wish of a chat, which the text needs no longer name */
function ofOneWish(wish: Wish, meant: Wish, text: string, mentions: Mention[]): Spoken {
  // "Take lunch 2 out of the lunch film" and "Ben's a bit shorter" say more of one of them.
  const isWhole = (each: Mention): boolean => each.films.length === meant.sent!.length
  // "The interviews as one film" is said of what they become.
  const whole = namesOneFilm(text) ? undefined : mentions.find(isWhole)
  const clips = meant.results?.projectIds.length === 1 ? 'it' : 'all of them'
  const left = whole ? withoutFilm(text, whole, clips) : text
  const isOut = whole && mentions.length > 1 && /\bout of $/i.test(text.slice(0, whole.start))
  return { wish: speakingOf(wish, meant), text: isOut ? `${left} out` : left }
}

/** The films of the chat that a message speaks of, and not of what was made of them, or is said there */
function filmsNamedIn(text: string, all: Wish[], facts: Facts, isOfArrival: boolean): Mention[] {
  const { films } = facts
  return mentionsIn(text, { films, ages: agesIn(all, films) }).filter(
    (each) =>
      (each.isCalledFilm || each.isWholeName || isPartOfName(text, each, all, facts)) &&
      // "Second customer", "other people than the party" want what has just come.
      (!isOfArrival || (wantsOneFilm(text) && each.start > 0) || isOfOwner(text, each)) &&
      !isTopic(text, each),
  )
}

/** Where a message names a film that came earlier, or several, what it says is said of these. */
export function filmSpokenOf(wish: Wish, text: string, facts: Facts, isOfArrival = false): Spoken {
  const { films } = facts
  const result = isOfArrival ? undefined : resultSpokenOf(wish, text, facts)
  if (result) return result
  const all = wishesIn(wish).filter(({ media }) => media)
  if (all.length < 2) return { wish, text }
  const mentions = filmsNamedIn(text, all, facts, isOfArrival).filter(
    (each) => !(wish.made && isResult(text, each)),
  )
  const named = mentions.flatMap((each) => each.films)
  // "One more from each", of which this is the last
  const isOfEach = named.length === 0 && wish.made && wish.media?.length === 1 && ofEachFilm(text)
  const isOfEvery = EVERYTHING.test(text) || areAllNamed(text, films)
  const isOfOne = wantsOneFilm(text) || (isOfEvery && /\bteaser\b/i.test(text))
  const isOfAll = isOfEach || (isOfEvery && isOfOne)
  const ids = [...new Set(idsOf(isOfAll ? films : named))]
  if (ids.length === 0) return { wish, text }
  const meant = all.find(({ sent = [] }) => ids.every((id) => sent.includes(id)))
  if (meant) return ofOneWish(wish, meant, text, mentions)
  const left = mentions[0] ? withoutFilm(text, mentions[0], 'all of them') : text
  // What one film of them becomes is told by nothing from before.
  if (isOfOne)
    return { wish: { ...wishForFilms(wish, ids), goal: undefined, request: '' }, text: left }
  const sets = all.filter((each) => isMade(each) && each.media!.some((id) => ids.includes(id)))
  return sets.length > 1 ? { wish: together(wish, sets, facts), text: left } : { wish, text }
}
