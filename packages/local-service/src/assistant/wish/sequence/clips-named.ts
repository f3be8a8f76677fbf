/*
 * Finds which clips some words of a message mean, so that `sequenceIn` can put them in order. The
 * `named` function that `knownByName` returns tries a count first, then a film, then the clips'
 * own names, and last the words for something that the message brings. The first that fits wins,
 * and undefined means that the words name nothing here. What clips are called is gathered once,
 * when a count hasn't settled it, and kept for later calls.
 */
import { filmWordsIn } from '../../../film-names/film-words.ts'
import { isMood, SHAPE, shapeIn } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { type NamedClips, NAMES_TOGETHER } from '../named-clips/clip-names.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { NEW } from '../named-clips/clips-grouped.ts'
import { placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Meant } from './ordered-parts.ts'
import { broughtBy, ofFilm } from './placing.ts'
import type { Known } from './sequence-in.ts'
import { isOfFilm, namesStanding, type StandingClip } from './standing-clips.ts'

const CALLING = /\b(?:ones?|clips?|videos?|vids?|films?|stor(?:y|ies))\b/i
const NUMBERED = /^clip \d+$/
/** "The first one square" says what becomes of it. */
const SHAPED = new RegExp(String.raw`\b${SHAPE}$`, 'i')

/** What calls all of a clip that was put together, and nothing that it shows */
const OF_WHOLE = tellingIn(`${NAMES_TOGETHER} trailer teaser summary`)

const plain = (title: string): string =>
  title
    .toLowerCase()
    .replace(/^["'‘]|["'’…]$/g, '')
    .trim()

/** The places of clips that surely are those which some words name */
function placesMeant(words: string, names: NamedClips, titles: string[]): number[] {
  // A full title decides only where a single clip has it; two clips called "Bread" go on to the
  // looser search below.
  const called = titles.flatMap((title, at) => (plain(title) === plain(words) ? at : []))
  if (called.length === 1) return called
  const about = placesAbout(words, names)
  const isOfVersions = about.length > 1 && about.every((at) => titles[at] === titles[about[0]!])
  const shape = shapeIn(words)
  const sure = placesNamed(words, { ...names, meant: undefined })
  // "Wide first"
  if (sure.length === 0 && shape && tellingIn(words).length === 0)
    return titles.flatMap((_, at) => (names.shapes?.[at] === shape ? at : []))
  // Versions of one clip stay together.
  const places = sure.length === 0 && isOfVersions ? about : sure
  // One place in another shape rejects them all, rather than leaving those that fit.
  const isOfShape = !shape || places.every((at) => names.shapes?.[at] === shape)
  return isOfShape ? places : []
}

/** All that people call clips by */
function callingOf(clips: StandingClip[], facts: Facts) {
  const names = namesStanding(clips, facts)
  const titles = clips.map(({ projectId, story }) =>
    projectId ? (facts.resultsOf([projectId]).titles[0] ?? '') : (story?.title ?? ''),
  )
  // All these lists run in the order of `clips`, so one index means the same clip in each of them.
  const called = names.titles.map((title, at) =>
    tellingIn(`${title} ${titles[at]} ${names.topics![at]}`),
  )
  return { names, titles, called, heard: names.said!().map(tellingIn) }
}

/** By which words a message may tell the order of clips, of which people count those that are `counted` */
export function knownByName(
  clips: StandingClip[],
  facts: Facts,
  counted = clips.map(({ id }) => id),
): Known {
  // Most messages tell no order.
  let known: ReturnType<typeof callingOf> | undefined
  const named: Known['named'] = (words, isCalled, beside): Meant | undefined => {
    const stems = tellingIn(words.replace(NEW, ' '))
    const isCount = stems.length === 0 && !NEW.test(words) && !SHAPED.test(words)
    const count = isCount ? placesCounted(words, counted.length) : []
    if (count.length > 0) return { clips: count.map((at) => counted[at]!), isPiece: false }
    // A numbered clip that the count didn't find ends here, so its words aren't looked up as a
    // name or a film.
    if (NUMBERED.test(words)) return undefined
    known ??= callingOf(clips, facts)
    const { names, titles, called, heard } = known
    const isOfClip = stems.some((stem) => called.some((own) => own.includes(stem)))
    // "Marlene's first"
    const [word] = filmWordsIn(words)
    const film = word ?? (stems.length > 0 && !isOfClip ? facts.filmCalled(stems) : undefined)
    // Stands for all clips of the film until `withBrought` puts their ids in its place. With a
    // single clip of that film, the search by name goes on.
    if (film && clips.filter((clip) => isOfFilm(clip, film, facts)).length > 1)
      return { clips: [ofFilm(film)], isPiece: false }
    const places = placesMeant(words, names, titles)
    const isOnlyCalled = isCalled && !CALLING.test(words)
    // Words that are only called out, without "clip" or the like, must be in a title or topic;
    // what is heard in a clip doesn't count for them.
    const isTold = (stem: string): boolean =>
      places.some(
        (at) => called[at]!.includes(stem) || (!isOnlyCalled && heard[at]!.includes(stem)),
      )
    const told = isMood(words) ? stems : stems.filter(isTold)
    // At least half of the telling words must fit: of three, two are enough (2 >= 1), but one is
    // not (1 >= 2).
    if (places.length > 0 && told.length >= stems.length - told.length) {
      const isTogether = places.every((at) => names.together!.includes(at))
      const isCalledWhole = CALLING.test(words) || OF_WHOLE.includes(stems[0]!)
      const isPiece = stems.length === 1 && isTogether && !isCalledWhole
      return { clips: places.map((at) => clips[at]!.id), isPiece }
    }
    // Without the check for length, words that tell nothing would pass, as `every` holds for an
    // empty list.
    const isSaidBeside = stems.length > 0 && stems.every((stem) => tellingIn(beside).includes(stem))
    return isSaidBeside ? { clips: [broughtBy(words)], isPiece: false } : undefined
  }
  return { all: clips.map(({ id }) => id), named }
}
