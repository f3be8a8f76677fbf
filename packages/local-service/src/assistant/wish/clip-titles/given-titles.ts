import {
  type GivenName,
  type IsClip,
  messageLineOf,
  namesGivenIn,
  readingOf,
} from '../../../requests/index.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts, Results } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { aboutIn } from '../named-clips/clips-about.ts'
import { namesPlace } from '../named-clips/named-clips.ts'
import { presentIn } from '../order-wish.ts'
import { tellsOrder } from '../sequence/tokens.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { IT, placesCalled, placesGiven } from './places-titled.ts'
import { comingIn, NOTHING, titledBy } from './titled-by.ts'
import type { GivenTitle, Titled } from './titled.ts'
import { titlesBackIn } from './titles-back.ts'
import { titlesFound } from './titles-found.ts'

/** "No, …" before a title refuses the last one, and nothing of a plan. */
const ONLY_REFUSING = /^\W*(?:(?:no+|nope|oh|wait|sorry|wrong)\b\W*)+$/i

/** "All of them", also those that are only planned */
const OF_ALL = /\b(?:all|them|these|those)\b/i

/** "First of all, thanks!" */
const GREETING = /^\W*first(?: of all)?\b/i

/** What only talk says of the order of clips: "that's for my sister, it can stand at the back" */
const ordersOfClipsIn = (talk: string): string =>
  talk
    .replace(GREETING, '')
    .split(/(?<=[,.;:!?])\s+/)
    .filter(tellsOrder)
    .join(' ')

/** "The title stays", "no title changes" */
const LEAVING = /\b(?:stays?|keep|leave|no|not|don['’]?t (?:need|want|change))\b/i

/** "The title of the second one is dull": the clip of whose title a message speaks that says nothing else */
function clipTitledIn(text: string, there: Wish, facts: Facts): string | undefined {
  if (!/\btitles?\b/i.test(text) || LEAVING.test(text)) return undefined
  const { acts, subjects, passages } = readingOf(text, presentIn(there, facts))
  const isOfClause = !/[,;.]\s|\band (?!\d)/i.test(text)
  const isOnly = acts.every((act) => act === 'tool' || (act === 'change' && isOfClause))
  if (!isOnly || subjects.join() !== 'title') return undefined
  const [clip, ...others] = passages.filter(({ mark }) => mark === 'results')
  return others.length === 0 ? (clip?.text ?? 'it') : undefined
}

/** "The goat last, and the ring one needs a better title": whoever is told its number counts the clips as they stand then. */
function placesAfter(places: number[], there?: Wish, next?: Wish): number[] {
  if (!there || !next?.isArranged) return places
  const ids = places.map((at) => there.results!.projectIds[at]!)
  return ids.map((id) => next.made!.indexOf(id)).filter((at) => at >= 0)
}

/** "…, and put it first", "… and it goes last" */
const GOING_ON =
  /^(?<order>\W*(?:(?:and|then|also|but|please)\W+)*(?:\p{L}+ )?)(?<it>it|them|that|those|these|this)\b/iu

/** The rest of a message, which may go on with the clip that it has called something last */
function goingOnWith(
  given: GivenName[],
  rest: string,
  said: string,
  there: Wish,
  facts: Facts,
): string {
  const { order, it = '' } = GOING_ON.exec(rest)?.groups ?? {}
  if (order === undefined) return rest
  const isOfAll = /^(?:them|those|these)$/i.test(it)
  const named = given
    .map(({ clip, isNew }) => (isNew ? [] : placesGiven(clip, said, there, facts)))
    .filter(({ length }) => length > 0)
  const places = isOfAll ? named.flat() : named.at(-1)
  const numbers = places?.map((at) => `clip ${at + 1}`).join(' and ')
  return numbers ? rest.replace(GOING_ON, () => order + numbers) : rest
}

/** Whether words name one of these clips, also by what only comes close to what it tells */
function clipKnownIn(there: Results | undefined, facts: Facts): IsClip {
  if (!there) return () => false
  const clips = withNames(there, facts)
  return (words, isTitled) =>
    isTitled === true || aboutIn(words, [...clips.titles.keys()], clips).length > 0
}

/** With another title for clips that are to have one; nothing where none of their lines will do */
function withTitleFound(
  titled: Titled,
  wanted: Pick<GivenName, 'like'>,
  places: number[],
  { projectIds, titles }: Results,
  facts: Facts,
): Titled | undefined {
  const called = Map.groupBy(places, (at) => uncounted(titles[at]!))
  const found = [...called].map(([title, versions]) => {
    const ids = versions.map((at) => projectIds[at]!)
    const parts = facts.partsOf(ids[0]!)
    return { ids, lines: titlesFound({ parts, title }, wanted, facts) }
  })
  if (found.length === 0 || found.some(({ lines }) => lines.length === 0)) return undefined
  const titlesIn = (nth: number): GivenTitle[] =>
    found.flatMap(({ ids, lines }) =>
      lines[nth] ? ids.map((projectId) => ({ projectId, title: lines[nth]!, isNamed: true })) : [],
    )
  const others = places.length === 1 ? [1, 2].flatMap(titlesIn) : undefined
  return { ...titled, titles: [...titled.titles, ...titlesIn(0)], others }
}

/**
 * What a message makes of clips once the titles that it gives them are taken out of it: whatever else reads it never
 * sees these words. Nothing where it gives none.
 */
export function withTitlesGiven(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: (text: string) => Wish,
): Wish | undefined {
  const back = titlesBackIn(written, earlier.options)
  if (back) return { ...earlier, titled: { ...NOTHING, titles: back, isBack: true } }
  // A clip that is open gets its name with its headline.
  if (PROJECT_HEADER.test(written)) return undefined
  const text = messageLineOf(written)
  const there = thereIn(earlier.baseProject ? (earlier.beside ?? earlier) : earlier)
  const { given, unnamed, rest } = namesGivenIn(text, clipKnownIn(there?.results, facts))
  if (given.length === 0 && unnamed.length === 0) {
    const clip = there && clipTitledIn(text, there, facts)
    if (!clip) return undefined
    const asking = placesGiven(clip, text, there, facts)
    const { titles = [], others = [] } =
      (asking.length === 1 &&
        withTitleFound(NOTHING, { like: text }, asking, there.results!, facts)) ||
      {}
    return { ...earlier, titled: { ...NOTHING, asking, others: [...titles, ...others] } }
  }
  const { acts, passages } = readingOf(rest, presentIn(earlier, facts))
  // "The dress stays as it is, just call it …"
  const isTalk =
    passages.every(({ mark }) => earlier.isDone && mark === 'kept') &&
    !changesPlan(acts) &&
    !acts.some((act) => /^(?:tool|ask|price|place|state)$/.test(act))
  const left = ONLY_REFUSING.test(rest) ? '' : isTalk ? ordersOfClipsIn(rest) : rest
  const isMore = /\p{L}/u.test(left)
  const next = isMore
    ? wishAfter(there ? goingOnWith(given, left, rest, there, facts) : left)
    : undefined
  // "Replace the second, and call the last one …" counts the clips that are there.
  const isOfThere = passages.some((each) => each.mark === 'results' && namesPlace(each.text))
  const titled = titledBy(given, { text, rest, next, isOfThere }, earlier, there, facts)
  const places = titled.titles.map(({ projectId }) => there!.results!.projectIds.indexOf(projectId))
  const spokenOf = places.length > 0 ? places : earlier.spokenOf
  return {
    ...(next ?? { ...earlier, spokenOf }),
    titled: unnamed.reduce<Titled>((before, each) => {
      const isOfNew = OF_ALL.test(each.clip) && comingIn(next ?? earlier) > 0
      const ofPlanned = isOfNew
        ? [...before.ofPlanned, { ...each, clip: 'them' }]
        : before.ofPlanned
      const all = { ...before, ofPlanned }
      if (isOfNew && !there) return all
      const called = there && IT.test(each.clip) ? placesCalled(rest, there, facts).slice(-1) : []
      const own = there && !called.length ? placesGiven(each.clip, rest, there, facts) : called
      const found = there ? withTitleFound(all, each, own, there.results!, facts) : undefined
      return found ?? { ...all, asking: placesAfter(own, there, next) }
    }, titled),
  }
}

/** The same before anybody else reads the message, where it says how clips are to be called */
export function withNamesTaken(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: (text: string) => Wish,
): Wish | undefined {
  const there = thereIn(earlier)
  if (!there?.results || PROJECT_HEADER.test(written)) return undefined
  const { given, unnamed } = namesGivenIn(messageLineOf(written), clipKnownIn(there.results, facts))
  return given.length + unnamed.length > 0
    ? withTitlesGiven(earlier, written, facts, wishAfter)
    : undefined
}
