import { filmWordOf } from '../../../film-names/film-words.ts'
import { readingOf } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { likeliest } from '../named-clips/clips-about.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { inSequence } from './in-sequence.ts'
import { ALL_BROUGHT, filmOf, type Placing, wordsBringing } from './placing.ts'
import { isOfFilm, namesStanding, type StandingClip } from './standing-clips.ts'

const BRINGING = /\b(?:more|another|new|add)\b/i

/** "Love the thief!" orders nothing. */
const isTalk = (words: string): boolean =>
  /\p{L}/u.test(words) && readingOf(words, { state: 'none' }).acts.every((act) => act === 'chat')

/** Those of which some words say the most, if they say something of any */
function tellingMost(words: string, clips: StandingClip[], told: string[][]): StandingClip[] {
  const stems = tellingIn(words)
  const counts = told.map((own) => stems.filter((stem) => own.includes(stem)).length)
  const most = Math.max(...counts)
  return most > 0 ? clips.filter((_, at) => counts[at] === most) : []
}

const SENTENCES = /(?<=[.!?])\s+/

/** The groups that take turns: those that a message names, or those of each film, with all others beside a single one */
function groupsOf(named: string[][], standing: StandingClip[], { filmsIn }: Facts): string[][] {
  const filmOfClip = ({ projectId, story }: StandingClip): string =>
    projectId ? filmsIn(projectId).join() : filmWordOf(story?.mediaId ?? '')
  const idsOf = (clips: StandingClip[]): string[] => clips.map(({ id }) => id)
  const ofFilms = Map.groupBy(standing, filmOfClip)
  const films = named.map((ids) => standing.filter(({ id }) => ids.includes(id)).map(filmOfClip))
  // "Kitchen, road, kitchen, road", whatever a single clip is called
  const isOfFilms =
    new Set(films.flat()).size === named.length && films.every((all) => new Set(all).size === 1)
  const groups = isOfFilms ? films.map(([film]) => idsOf(ofFilms.get(film!)!)) : named
  const others = standing.filter(({ id }) => !groups.flat().includes(id))
  if (groups.length > 1 || others.length === 0) return groups
  return [...groups, ...[...Map.groupBy(others, filmOfClip).values()].map(idsOf)]
}

/**
 * What a message brings in the place of the words that speak of it: "one more, and put it first". Nothing while nobody
 * knows which of several that is.
 */
function withBrought(
  placings: Placing[],
  standing: StandingClip[],
  spokenOf: string[],
  facts: Facts,
): Placing[] | undefined {
  const names = namesStanding(standing, facts)
  const said = names.said!()
  const toldOf = (clip: StandingClip): string[] => {
    const at = standing.indexOf(clip)
    return tellingIn(`${names.titles[at]} ${names.topics![at]} ${said[at]}`)
  }
  const brought = standing.filter(({ isBrought }) => isBrought)
  const isUnknown =
    brought.length > 1 && brought.some(({ projectId, story }) => !projectId && !story)
  const mentionedIn = (words: string): number[] =>
    placesMentioned(words, { ...names, meant: undefined }) ?? []
  const talkedOf = (words: string): string[] => {
    const ids = standing.map(({ projectId = '' }) => projectId)
    const meant = (name: string): number[] => facts.meantIn(name, ids)
    const mentioned = mentionedIn(words)
    const places =
      mentioned.length > 0 ? mentioned : likeliest(words, [...ids.keys()], { ...names, meant })
    return places.slice(-1).map((at) => standing[at]!.id)
  }
  /** "It" is what the sentence before tells of. */
  const broughtLast = (words: string): StandingClip[] => {
    const told = brought.map(toldOf)
    const found = words.split(SENTENCES).map((sentence) => {
      const mentioned = mentionedIn(sentence).flatMap((at) =>
        standing[at]!.isBrought ? standing[at]! : [],
      )
      return mentioned.length > 0 ? mentioned.slice(-1) : tellingMost(sentence, brought, told)
    })
    return found.findLast(({ length }) => length > 0) ?? brought
  }
  const meantBy = (words: string): string[] => {
    if (words === wordsBringing(ALL_BROUGHT) && brought.length > 0)
      return brought.map(({ id }) => id)
    // Nothing was said before "put them first".
    if (words === '' && spokenOf.length > 0) return spokenOf
    const talked = isTalk(words) ? talkedOf(words) : []
    if (talked.length > 0) return talked
    // What was to come hasn't.
    if (brought.length === 0 && BRINGING.test(words)) return []
    if (brought.length > 0) return broughtLast(words).map(({ id }) => id)
    const mentioned = mentionedIn(words)
    return mentioned.length > 0 ? mentioned.slice(-1).map((at) => standing[at]!.id) : spokenOf
  }
  const isOpen = (clip: string): boolean => wordsBringing(clip) !== undefined
  const isLeft = placings.some((each) => 'clips' in each && each.clips.some(isOpen))
  if (isLeft && isUnknown) return undefined
  const known = (clips: string[]): string[] =>
    clips.flatMap((clip) => {
      const film = filmOf(clip)
      if (film) return standing.flatMap((each) => (isOfFilm(each, film, facts) ? each.id : []))
      return isOpen(clip) ? meantBy(wordsBringing(clip)!) : clip
    })
  const all = placings.map((each) => {
    if (each.to === 'alternating')
      return { ...each, groups: groupsOf(each.groups.map(known), standing, facts) }
    if ('beside' in each) return { ...each, clips: known(each.clips), beside: known(each.beside) }
    return 'clips' in each ? { ...each, clips: known(each.clips) } : each
  })
  const own = all.map((each) => withOwnPlace(each, all))
  const ids = brought.map(({ id }) => id)
  // Of a first plan, all clips come.
  return ids.length < standing.length ? own.map((each) => amongBrought(each, ids)) : own
}

/** "Two more, the fog and the torch, fog first": that is said of these two. */
function amongBrought(placing: Placing, brought: string[]): Placing {
  if ((placing.to !== 'first' && placing.to !== 'last') || !placing.isBare) return placing
  const { to, clips } = placing
  const beside = brought.filter((id) => !clips.includes(id))
  const isOfThese =
    clips.length > 0 && beside.length > 0 && clips.every((id) => brought.includes(id))
  return isOfThese ? { to: to === 'first' ? 'before' : 'after', clips, beside } : placing
}

/** "Two more, one at the start and one at the end": each of them has a place of its own. */
function withOwnPlace(placing: Placing, all: Placing[]): Placing {
  if (!('clips' in placing)) return placing
  const alike = all.filter((each) => 'clips' in each && each.clips.join() === placing.clips.join())
  const isOfEach = alike.length > 1 && alike.length === placing.clips.length
  return isOfEach ? { ...placing, clips: [placing.clips[alike.indexOf(placing)]!] } : placing
}

/** Clips in the order in which their films tell them */
function asFilmed(clips: StandingClip[], films: string[], facts: Facts): StandingClip[] {
  const placeOf = ({ projectId, story }: StandingClip): [number, number] => {
    const part = story ?? (projectId ? facts.partsOf(projectId)[0] : undefined)
    return part ? [films.indexOf(part.mediaId), part.startMs] : [films.length, 0]
  }
  return clips.toSorted((one, other) => {
    const [[film, startMs], [otherFilm, otherMs]] = [placeOf(one), placeOf(other)]
    return film - otherFilm || startMs - otherMs
  })
}

/** Whether what is to stand somewhere hasn't come, and is none of the clips either: "add the sentence about the roof at the end" */
export const placesNone = (
  placings: Placing[],
  standing: StandingClip[],
  spokenOf: string[],
  facts: Facts,
): boolean =>
  withBrought(placings, standing, spokenOf, facts)?.every(
    (each) => 'clips' in each && each.clips.length === 0,
  ) ?? false

type Known = {
  /** What "it" may be, where a message brings nothing */
  spokenOf?: string[]
  /** The clips as they stood before */
  before?: string[]
  /** The finished ones as they stand now */
  there?: string[]
  films: string[]
  facts: Facts
}

/** Clips as a message wants them to stand; nothing while nobody knows yet which it means */
export function standingAs(
  placings: Placing[],
  standing: StandingClip[],
  { spokenOf = [], before = [], there = [], films, facts }: Known,
): StandingClip[] | undefined {
  const known = withBrought(placings, standing, spokenOf, facts)
  if (!known) return undefined
  const all = standing.map(({ id }) => id)
  const isOfFilm = placings.some(({ to }) => to === 'filmed')
  const filmed = isOfFilm ? asFilmed(standing, films, facts).map(({ id }) => id) : all
  const asIn = (order: string[]): string[] => {
    const placeOf = (id: string): number => (order.includes(id) ? order.indexOf(id) : Infinity)
    return all.toSorted((one, other) => {
      const [at, place] = [placeOf(one), placeOf(other)]
      return at === place ? 0 : at - place
    })
  }
  const [restored, unmoved] = [asIn(before), asIn(there)]
  const { lengthsMs = [] } = namesStanding(standing, facts)
  const shortFirst = all.toSorted(
    (one, other) => (lengthsMs[all.indexOf(one)] ?? 0) - (lengthsMs[all.indexOf(other)] ?? 0),
  )
  const longFirst = shortFirst.toReversed()
  const order = inSequence(all, known, {
    filmed,
    restored,
    unmoved,
    shortFirst,
    longFirst,
  })
  return order.map((id) => standing[all.indexOf(id)]!)
}
