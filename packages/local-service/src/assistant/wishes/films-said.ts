import { NUMBER_WORDS } from '../../english/words.ts'
import { filmsAfter } from '../../film-names/film-list.ts'
import { FILM_NOUN } from '../../film-names/film-nouns.ts'
import type { Film } from '../../film-names/film-references.ts'
import { FILM_WORD, filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { withFilmWords } from '../../film-names/films-named.ts'
import { numbersIn } from '../../requests/index.ts'
import { namesOneFilm, wantsOneFilm } from '../changes/one-film.ts'
import { ofEachFilm, withoutEach } from '../changes/per-film.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withFilmsOfParts } from './films-of-parts.ts'
import { wishForNext } from './films-wanted.ts'
import { filmSpokenOf } from './set-spoken-of.ts'

/** "This one is with Anna from the bakery" tells what a film is, and wants nothing of it. */
const TOLD =
  /(?:^|(?<=[.!?] ))(?:(?:and|so|hey|hi)\W+)*(?:here|there|this|it|that|these|those|they|attached)(?: one)?(?:['’]?s| is| are| has| have| was| were)\b(?![^.!?]*\b(?:clips?|shorts?|make|want|need|please|pls|like|right|correct)\b)[^.!?]*/giu
/** "The next one", which has come with these words */
const ARRIVED =
  /\b(?:the )?(?:next|new|newest|latest|another|this|that) (?:one|video|film|episode|lesson|customer|client|week)\b|^next\b/giu
/** Whoever reads messages has learnt to speak of videos. */
const VIDEO =
  /\b(?:episode|lesson|lecture)(?=s?\b)|(?<=\b(?:each|every|per) )(?:talk|speaker|interview|guest)\b/gi

/** "3 more", of a film that nothing was made of yet */
const MORE = new RegExp(
  String.raw`\b(\d+|${NUMBER_WORDS.slice(1).join('|')}) more(?: (?:clips?|shorts?|reels?|ones?))?\b|,? (?:also|too|as well)\b`,
  'giu',
)

const NEW = new RegExp(
  String.raw`\b(\d+|${NUMBER_WORDS.slice(1).join('|')}) (?:new|more|other)(?: ${FILM_NOUN})?\b(?! (?:clips?|shorts?|reels?|moments?)\b)`,
  'giu',
)
/** "2 new episodes" are those that have come. */
const isArrival = (count: string, arrived: string[]): boolean =>
  numbersIn(count)[0] === arrived.length

const withoutArrival = (text: string, arrived: string[]): string =>
  text
    .replaceAll(NEW, (words, count: string) => (isArrival(count, arrived) ? '' : words))
    .replaceAll(ARRIVED, 'it')
    .replaceAll(VIDEO, 'video')
    .replaceAll(MORE, (_, count?: string) => (count ? `${count} clips` : ''))

/** "One film of both", with the second one */
const ALL =
  /\bboth\b|\beach (?:video|film|episode|lesson)\b|\ball (?:[\p{L}\d]+ ){0,2}(?:videos|films|episodes|recordings)\b/iu
/** "Forgot this one, it belongs at the beginning", after a film of others */
const JOINS =
  /\b(?:add|plus|forgot|forgotten|belongs?|missing|late|instead|replace|swap|exchange|one more|another one|goes?|before|after|first|last|(?:at|to|in) the (?:very )?(?:end|beginning|start|middle))\b/i
const ALSO = /\b(?:also|too|as well)\b/i
/** What comes for a film of its own */
const APART =
  /\b(?:another|separate|own|new) (?:film|video|movie|customer|client)\b|\bsame\b|\blikewise\b/i

function joinsFilmBefore(text: string, { before, made }: Wish, arrived: string[]): boolean {
  const isJoining = JOINS.test(text) || (arrived.length === 1 && ALSO.test(text))
  return arrived.length > 0 && !made && before?.isOneFilm === true && isJoining && !APART.test(text)
}

const CORRECTING = /^\W*(?:no|nope|sorry|wait)\b(?! more\b)/i
const BACK = /\b(?:back|again|keep|add|also|too|as well|include|with|and)\b/i

/** The films that a plan is made of so far, and those that a message may count */
type Planned = { films: Film[]; all?: Film[]; counted: Film[]; isOfFilms: boolean }

function plannedFilmsOf(written: string, wish: Wish, films: Film[], own: Film[]): Planned {
  const { sent = [], made, goal, before, isOneFilm } = wish
  // Nothing was made of them yet, whatever came of those before.
  const isNew = !goal || (before !== undefined && !made)
  // Who has sent three takes counts these, whatever came before.
  const all = sent.length > 1 ? films.filter(({ mediaId }) => sent.includes(mediaId)) : films
  return {
    films: isNew && own.length === 1 && ALL.test(written) ? films : own,
    all,
    // The plan numbers those that it holds, and nobody brings these back.
    counted: own.length > 1 && !BACK.test(written) ? own : all,
    isOfFilms: isOneFilm ?? ((isNew || namesOneFilm(written)) && wantsOneFilm(written)),
  }
}

/** What a message says, the chat as whoever wrote it sees that, and the films that are wanted by it */
type Said = {
  text: string
  there: Wish
  media: string[]
  isOfFilms: boolean
  saidOfEach?: string
}

/** "All 3" of the films of a plan are no 3 minutes. */
const COUNT = new RegExp(
  String.raw`(?<=\b(?:all|both|these|those) )(?:\d+|${NUMBER_WORDS.slice(1).join('|')})\b(?! ?(?:s|secs?|seconds?|m|mins?|minutes?)\b) ?`,
  'gi',
)

/** "All 3, please", "no, use all of them" */
const EVERY_FILM = new RegExp(
  String.raw`^\W*(?:(?:no|yes|ok|please|use|take|with|i (?:want|need))\W+)*(?:all|both|everything)\b(?:(?: of)? (?:the|my|these|those|them|it))?(?: (?:\d+|${NUMBER_WORDS.slice(1).join('|')}))?(?: ${FILM_NOUN})?(?: (?:please|pls|too))?\W*$`,
  'i',
)

const OF_ONE = new RegExp(
  String.raw`\b(?<count>\d+|${NUMBER_WORDS.slice(1).join('|')})(?: clips?| shorts?)? (?:about|of) (?<word>${FILM_WORD.source})`,
  'i',
)

/** "But 3 from the second", after "2 of each": what each film has from then on */
function withOwnCount(text: string, { ofEach, isDone, media = [] }: Wish): string {
  const { count, word } = (ofEach && !isDone && OF_ONE.exec(text)?.groups) || {}
  if (!word) return text
  const words = media.map(filmWordOf)
  return words.map((each) => `${each === word ? count : ofEach} about ${each}`).join(', ')
}

/** A message as it is read, with one word for each film that it speaks of, and what it does to those of the plan. */
export function filmsSaid(written: string, wish: Wish, facts: Facts, arrived: string[] = []): Said {
  const { films } = facts
  const filmsOf = (ids: string[] = []): Film[] =>
    ids.flatMap((id) => films.find(({ mediaId }) => mediaId === id) ?? [])
  const added = filmsOf(arrived)
  if (joinsFilmBefore(written, wish, arrived)) {
    const earlier = filmsOf(wish.before!.media)
    const counted = [...earlier, ...added]
    const list = filmsAfter(written, earlier, { films: counted, added, isOfFilms: true })
    const media = (list?.films ?? counted).map(({ mediaId }) => mediaId)
    return { text: list?.text ?? '', there: wish, media, isOfFilms: true }
  }
  const next = arrived.length === 0 && wishForNext(wish, written, facts)
  if (next) return { text: '', there: next, media: next.media!, isOfFilms: true }
  const isOfArrival = arrived.length > 0 && films.length > 1
  // "These are from yesterday" names no film that was there before.
  const spoken = isOfArrival ? written.replaceAll(TOLD, '').replace(/^[\s,.;!?]+/, '') : written
  const { wish: there, text: said } = filmSpokenOf(
    wish,
    withFilmsOfParts(spoken, films),
    facts,
    isOfArrival,
  )
  // "No, without the second" is said of what there was before.
  const isCorrected = there.isOneFilm && there.last && CORRECTING.test(said)
  const own = filmsOf(isCorrected ? there.last!.media : there.media)
  const planned = plannedFilmsOf(said, there, films, own)
  const isOfAll = planned.isOfFilms && EVERY_FILM.test(said)
  // "Take Kim out" is said of the clips of that film, where there are any.
  const isOfClips = there.isDone === true && there.made !== undefined && !planned.isOfFilms
  const listed = isOfClips
    ? undefined
    : filmsAfter(said, planned.films, {
        films: planned.counted,
        all: planned.all,
        added,
        hasClips: there.made !== undefined,
        isOfFilms: planned.isOfFilms,
      })
  const list = isOfAll ? { films: planned.all ?? films, text: '' } : listed
  const left = (list?.text ?? said).replaceAll(planned.isOfFilms ? COUNT : /(?!)/g, '')
  const named = filmWordsIn(there.request)
  const latest = films.find(({ mediaId }) => named.includes(filmWordOf(mediaId)))
  const wanted = list?.films ?? (planned.films.length > own.length ? planned.films : undefined)
  const media = wanted?.map(({ mediaId }) => mediaId) ?? there.media ?? []
  const spelt = withFilmWords(isOfArrival ? withoutArrival(left, arrived) : left, films, {
    latest,
    isOfClips: isOfClips && own.length > 1,
  })
  const text = withOwnCount(spelt, there)
  const isOfEach = media.length > 1 && ofEachFilm(text) !== undefined
  return {
    text: isOfEach ? withoutEach(text) : text,
    there,
    media,
    isOfFilms: list !== undefined,
    saidOfEach: isOfEach ? text : undefined,
  }
}
