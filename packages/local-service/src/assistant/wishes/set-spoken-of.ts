import { type Mention, mentionsIn } from '../../film-names/film-mentions.ts'
import type { Film } from '../../film-names/film.ts'
import { messageLineOf, namesClip, type Reading, readingOf } from '../../requests/index.ts'
import { wantsOneFilm } from '../changes/one-film.ts'
import { ofEachFilm } from '../changes/per-film.ts'
import type { Facts } from '../facts.ts'
import { placesAbout, withNames } from '../message/named-clips.ts'
import { presentOf } from '../message/present.ts'
import { wantsOthers, type Wish } from '../wish.ts'
import { withFilmsBefore } from './clips-meant.ts'
import { wishForFilms } from './films-wanted.ts'
import { wantsBack } from './set-wanted.ts'

/** What is wanted of each film that came into a chat, or of several together: what was spoken of last comes first. */
const wishesIn = (wish?: Wish): Wish[] => (wish ? [wish, ...wishesIn(wish.before)] : [])

const isMade = (wish: Wish): boolean => wish.isDone === true && wish.made !== undefined

const without = (wish: Wish, gone: Wish): Wish | undefined =>
  wish === gone ? wish.before : { ...wish, before: wish.before && without(wish.before, gone) }

/** With what somebody speaks of now before all others */
const speakingOf = (wish: Wish, meant: Wish): Wish =>
  wish === meant ? wish : { ...meant, before: without(wish, meant), order: wish.order }

/** Clips of several films, counted together */
function together(wish: Wish, [first, ...others]: Wish[], facts: Facts): Wish {
  const rest = [first!, ...others].reduce<Wish | undefined>(
    (left, set) => left && without(left, set),
    wish,
  )
  const chain = others.reduceRight<Wish | undefined>(
    (before, set) => ({ ...set, before }),
    undefined,
  )
  const all = withFilmsBefore({ ...first!, before: chain }, facts)
  const media = [...new Set([first!, ...others].toReversed().flatMap((set) => set.media ?? []))]
  return { ...all, media, newest: all.made, before: rest, order: wish.order }
}

/** A chat as whoever writes a message sees it, and what the message says beside that */
type Spoken = { wish: Wish; text: string }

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

const CLIPS =
  /^ (?:[\p{L}]+ )?(?:clips?|ones?|shorts?|reels?|first|second|third|last|two|three|\d)\b/iu
const LINK = /,? ?\b(?:(?:now |and )?back to|from|of|out of|for|in) $/i
const VERB = /^ (?:wants?|needs?|likes?|loves?|hates?|says?|asked|would)\b/i

/** "Make the second one of last week square" is "make the second one square", where last week's are meant. */
function withoutFilm(text: string, mention: Mention, clips: string): string {
  return (
    withoutWords(text, mention, clips)
      .trim()
      // "The ones can go"
      .replace(/\bthe ones\b(?! (?:about|with|that|where|from|on)\b)/i, 'all of them')
  )
}

function withoutWords(text: string, { start, end }: Mention, clips: string): string {
  const before = text.slice(0, start)
  const owner = /^['’]s?(?![\p{L}])/u.exec(text.slice(end))?.[0] ?? ''
  const behind = text.slice(end + owner.length)
  if (owner && CLIPS.test(behind)) return `${before}the${behind}`
  const link = LINK.exec(before)
  if (link) return before.slice(0, link.index) + behind
  if (/^\s*[:,]/.test(behind)) return before + behind.replace(/^\s*[:,]\s*/, '')
  if (CLIPS.test(behind)) return `${before}the${behind}`
  return `${before}${VERB.test(behind) ? 'they' : clips}${behind}`
}

/** What is said of topics names no film: "one about the interview". */
const isTopic = (text: string, { start }: Mention): boolean =>
  /\b(?:about|on|where|when|with) (?:the |my |our )?$/i.test(text.slice(0, start))

/** "Make the second video shorter", but "the second video's clips" and "from the second video" */
const isResult = (text: string, { start, end }: Mention): boolean =>
  /\bvideos?$/i.test(text.slice(start, end)) &&
  !/^['’]/.test(text.slice(end)) &&
  !/\b(?:of|from|in) (?:the |my )?$/i.test(text.slice(0, start))

/** "One film of everything", "now all in one" */
const EVERYTHING = /\beverything\b|\ball (?:of (?:it|them) )?in(?:to)? one\b/i

/** Where a message names a film that came earlier, or several, what it says is said of these. */
export function filmSpokenOf(wish: Wish, text: string, facts: Facts, isOfArrival = false): Spoken {
  const { films } = facts
  const all = wishesIn(wish).filter(({ media }) => media)
  if (all.length < 2) return { wish, text }
  const isJoining = wantsOneFilm(text)
  // "Second customer", "other people than the party" want what has just come; "make last week's square" does not.
  const isMeant = ({ start, end }: Mention): boolean =>
    !isOfArrival ||
    (isJoining && start > 0) ||
    (/^['’]s\b/.test(text.slice(end)) && !/\b(?:as|like|than) $/i.test(text.slice(0, start)))
  // "Mrs Lee would love one more", of "Mrs Lee interview", where no clip is about her
  const isPartOfName = ({ isName, films: [film, other], start, end }: Mention): boolean => {
    const words = text.slice(start, end)
    const isAbout = (each: Wish) =>
      isMade(each) && placesAbout(words, withNames(each.results!, facts)).length > 0
    return (
      isName === true &&
      film !== undefined &&
      !other &&
      /\p{Lu}|\p{L}{4}|\d/u.test(words) &&
      !all.some(isAbout)
    )
  }
  const mentions = mentionsIn(text, { films, ages: agesIn(all, films) }).filter(
    (each) =>
      (each.isCalledFilm || each.isWholeName || isPartOfName(each)) &&
      isMeant(each) &&
      !isTopic(text, each) &&
      !(wish.made && isResult(text, each)),
  )
  const named = new Set(mentions.flatMap((each) => each.films.map(({ mediaId }) => mediaId)))
  // "One more from each", of which this is the last
  const isOfEach = named.size === 0 && wish.made && wish.media?.length === 1 && ofEachFilm(text)
  if (isOfEach || (EVERYTHING.test(text) && isJoining))
    for (const { mediaId } of films) named.add(mediaId)
  if (named.size === 0) return { wish, text }
  const meant = all.find(({ sent = [] }) => [...named].every((id) => sent.includes(id)))
  if (meant) {
    // "Take lunch 2 out of the lunch film" says more of one of them.
    const isWhole = (each: Mention): boolean => each.films.length === meant.sent!.length
    const whole = mentions.length === 1 ? mentions[0] : mentions.find(isWhole)
    const clips = meant.results?.projectIds.length === 1 ? 'it' : 'all of them'
    const left = whole ? withoutFilm(text, whole, clips) : text
    const isOut = whole && mentions.length > 1 && /\bout of $/i.test(text.slice(0, whole.start))
    return { wish: speakingOf(wish, meant), text: isOut ? `${left} out` : left }
  }
  const [mention] = mentions
  const left = mention ? withoutFilm(text, mention, 'all of them') : text
  // What one film of them becomes is told by nothing from before.
  if (isJoining)
    return { wish: { ...wishForFilms(wish, [...named]), goal: undefined, request: '' }, text: left }
  const sets = all.filter((each) => isMade(each) && each.media!.some((id) => named.has(id)))
  return sets.length > 1 ? { wish: together(wish, sets, facts), text: left } : { wish, text }
}

/** The words of a message that name clips which are there, and no further ones */
function clipNamesIn({ acts, passages }: Reading): string[] {
  if (wantsOthers({ acts })) return []
  const isNamed = passages.filter((each) => namesClip(each) || each.mark === 'unwanted')
  const named = isNamed.length > 0 || acts.includes('order') ? isNamed : passages
  return named.flatMap(({ text }) => text.split(/\s*(?:,|&|\band\b)\s*/i)).filter(Boolean)
}

/** Where a clip is open, what is said is said of those of its film. */
export function withSetOf(wish: Wish, projectId: string): Wish {
  const meant = wishesIn(wish).find(({ results }) => results?.projectIds.includes(projectId))
  return meant && isMade(meant) ? speakingOf(wish, meant) : wish
}

/**
 * Where a message names clips of an earlier film, these are meant from then on. Clips of several films may be called
 * alike, or be named together: then all count together.
 */
export function withClipsSpokenOf(wish: Wish, text: string, facts: Facts): Wish {
  const made = wishesIn(wish).filter(isMade)
  const [present] = made
  if (!present || (made.length < 2 && present === wish)) return wish
  const said = readingOf(messageLineOf(text), presentOf(present, facts).present)
  const isBack = wantsBack(said)
  const clipsOf = ({ results, makings = {} }: Wish) =>
    withNames(isBack ? facts.resultsOf(Object.keys(makings)) : results!, facts)
  const titles = [...new Set(made.flatMap((set) => set.results!.titles))]
  const titled = titles
    .filter((title) => title && text.toLowerCase().includes(title.toLowerCase()))
    .map((title) => made.filter(({ results }) => results!.titles.includes(title)))
  const named = clipNamesIn(said)
    .map((name) => made.filter((set) => placesAbout(name, clipsOf(set)).length > 0))
    .filter(({ length }) => length > 0)
  const known = titled.length > 0 ? titled : named
  if (known.length === 0 || (present === wish && known.every((sets) => sets.includes(wish))))
    return wish
  const [meant, other] = made.filter((set) => known.every((sets) => sets.includes(set)))
  if (meant && !other) return speakingOf(wish, meant)
  return together(
    wish,
    made.filter((set) => known.some((sets) => sets.includes(set))),
    facts,
  )
}
