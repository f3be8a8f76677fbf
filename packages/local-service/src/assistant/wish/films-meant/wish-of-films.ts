import { doMeet } from '../../../choosing/index.ts'
import { filmWordOf, filmWordsIn, withoutFilmWords } from '../../../film-names/film-words.ts'
import { messageLineOf, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { asChange, newIn, planWithout } from '../open-plan/open-plan.ts'
import { formOf, type Wish } from '../wish.ts'
import { type FilmShare, filmsListedIn, type FilmsSaid } from './films-listed.ts'
import { isOfFilm, type NewClip, newClipsIn, withFilmsOf, withOwnFilm } from './films-of-new.ts'
import { filmSaidIn, isCorrecting } from './films-said.ts'
import { insteadOfOwn } from './instead-of-own.ts'

const ADDING = /^\W*and\b|\b(?:more|another|also|too|as well|plus|extra|add\w*)\b/i

/** Whether a text wants anything of a plan */
function isOrdering(text: string, plan: Wish, facts: Facts): boolean {
  const { passages, looks, ofSome } = readingOf(messageLineOf(text), presentOf(plan, facts).present)
  return passages.length > 0 || (looks.aspect ?? looks.length ?? ofSome) !== undefined
}

function withNew(plan: Wish, count: number): Wish {
  const missing = Math.max(0, count - newIn(plan))
  return planWithout({ ...plan, count: plan.count! + missing }, [], count)
}

/** A plan with so many new clips, once a message has only said from where these are to be */
function corrected(plan: Wish, count: number, text: string, facts: Facts): Wish {
  const latest = asChange(changedWish(plan, text, facts).latest!)
  const said = { ...latest.said, acts: latest.acts, subjects: [], passages: [] }
  return {
    ...withNew(plan, count),
    latest: { ...latest, said, isOfPlanned: true },
    last: { ...plan, last: undefined },
  }
}

/** "For my newsletter about old trades, one clip from each film" */
function wantsOnlyFilms(text: string, plan: Wish, facts: Facts): boolean {
  const { passages } = readingOf(messageLineOf(text), presentOf(plan, facts).present)
  return passages.every(({ mark, text: said }) => mark !== 'wanted' || !withoutFilmWords(said))
}

type WishAfter = (wish: Wish, text: string) => Wish
type Message = { text: string; facts: Facts; wishAfter: WishAfter }

/** How many clips a message counts; nothing where any number will do */
const sumOf = (shares: FilmShare[]): number =>
  shares.reduce((sum, { count }) => sum + (Number.isFinite(count) ? count : 0), 0)

/** An open plan after a message that says from which films those new clips are to come that it has, or more of them */
function correctedBy(said: FilmsSaid, plan: Wish, { text, facts, wishAfter }: Message): Wish {
  const { shares, left, beside, isOrder } = said
  const sum = sumOf(shares)
  // What orders nothing by itself says nothing but that.
  if (isOrdering(beside, plan, facts)) {
    const next = wishAfter(plan, isOrder ? left : beside)
    const isOpen = !next.isDone && formOf(next) === 'clips'
    return shares.length > 1 && isOpen ? withNew(next, sum) : next
  }
  const count = shares.length > 1 ? sum : Math.max(sum, newIn(plan))
  return corrected(plan, count, text, facts)
}

/** A plan that has as many new clips as a message counts in its films */
function withAllCounted(next: Wish, { shares }: FilmsSaid): Wish {
  const isOpen = !next.isDone && formOf(next) === 'clips' && shares.length > 1
  if (!isOpen || !(next.isCountOpen || newIn(next) < sumOf(shares))) return next
  return { ...withNew(next, sumOf(shares)), isCountOpen: false }
}

function wishFor(said: FilmsSaid, plan: Wish, message: Message): Wish | undefined {
  const { shares, left, isOfPlanned } = said
  const isOpen = !plan.isDone && formOf(plan) === 'clips'
  const planned = isOpen ? newClipsIn(plan) : []
  const isOther = planned.some((clip) => !shares.some(({ film }) => isOfFilm(film, clip)))
  const isSo = !isOther && shares.length === 1 && sumOf(shares) <= planned.length
  const isCorrected = isOfPlanned && planned.length > 0 && !isSo
  if (!isCorrected && left.trim() === '') return undefined
  const next = isCorrected
    ? correctedBy(said, plan, message)
    : withAllCounted(message.wishAfter(plan, insteadOfOwn(said, plan, message.facts)), said)
  if (next.isDone || formOf(next) !== 'clips') return undefined
  const news = newClipsIn(next)
  const isThere = ({ told }: NewClip): boolean => planned.some((each) => doMeet(each.told, told))
  // "Take the couple from the first film instead" moves none of those that stay.
  const isOfAll = (isCorrected && shares.length > 1) || news.length === sumOf(shares)
  const added = isOfAll ? [] : news.filter((clip) => !isThere(clip))
  const meant = added.length > 0 ? added : news
  if (meant.length === 0) return undefined
  const known = meant.map((clip) => withOwnFilm(clip, message.facts))
  const ways = next.ways && { ...next.ways, text: message.text }
  const isOfAny = !plan.goal && wantsOnlyFilms(message.text, plan, message.facts)
  return { ...withFilmsOf(next, known, shares, isOfAny), ways }
}

/** Whoever chooses an answer has named no film, and one that has just come has a plan of its own. */
const mayNameFilms = ({ options = [], newFilms = [] }: Wish, text: string): boolean =>
  newFilms.length === 0 && !options.some(({ reply }) => reply === text)

/** "2 from each film, something touching": as many clips as that together, and so many of each */
export function wishOfFilmList(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const list = mayNameFilms(earlier, text)
    ? filmsListedIn(text, thereIn(earlier) !== undefined)
    : undefined
  if (!list) return undefined
  // "Three clips", and then "one from each"
  const isOfAll = !earlier.isDone && !ADDING.test(text)
  const isOfPlanned = list.isOfPlanned || isCorrecting(text) || isOfAll
  return wishFor({ ...list, isOfPlanned }, earlier, { text, facts, wishAfter })
}

/**
 * Whoever names the film from which new clips are to come gets them from there: what else a message says is read
 * without that name, which tells nothing of any story. Nothing where it wants no new ones, or names what they tell.
 */
export function wishOfFilm(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  if (filmWordsIn(text).length === 0 || !mayNameFilms(earlier, text)) return undefined
  const films = new Set(facts.storiesTold().map(({ mediaId }) => filmWordOf(mediaId)))
  const said = filmSaidIn(text, [...films])
  return said && wishFor(said, earlier, { text, facts, wishAfter })
}
