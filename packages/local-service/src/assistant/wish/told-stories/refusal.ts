import { doOverlap } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import { isLength, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { isKept, MENTIONED } from '../clips-spoken-of/clips-spoken-of.ts'
import type { Facts } from '../facts.ts'
import { namesPlace, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { msOfClock } from '../offers/offers-taken.ts'
import type { Wish } from '../wish.ts'

/** "Not the ferry one", "that isn't the one", but not "without the ferry" */
const NOT_THAT = /(?:\bnot|n['’]?t(?: \w+)?)\s+(?:(?:really|just|the ones?|about|with) )*$/i
const ONE = /^\W*(?:ones?|bits?|parts?|clips?|moments?|scenes?|stor(?:y|ies))\b/i
const POINTING = /\b(?:that|this|these|those|them|it|one)\b|\bthat['’]?s\b/i
const REFUSING = /^\W*(?:(?:hm+|oh|ah|ok(?:ay)?|well|sorry)\W+)*(?:no+|nope|not|wrong)\b/i
/** "That's the wrong film" */
const FILM = /\b(?:video|film|file|footage)\b/i
const CLOCK = /\b\d+(?::\d\d){1,2}\b/

const isTool = ({ subjects }: Reading): boolean =>
  subjects.some((each) => !/^(?:delete|dislike|wrong|back|stop)$/.test(each))

/** The told stories that some words name among all clips that there are, or are to be; also by their time. */
function placesTold(words: string, { shows = [], before }: Wish, facts: Facts): number[] {
  const [clock] = CLOCK.exec(words) ?? []
  if (clock) {
    const startMs = msOfClock(clock)
    const second = { startMs, endMs: startMs + 999 }
    return [...shows.keys()].filter((at) => doOverlap(shows[at]!, second))
  }
  // Of a single one, nobody counts.
  if (namesPlace(words) && tellingIn(words).length === 0)
    return shows.length > 1 ? placesCounted(words, shows.length) : []
  const { projectIds = [], titles = [], topics = [] } = before?.results ?? {}
  const named = placesNamed(words, {
    titles: [...titles, ...shows.map(({ title }) => title)],
    topics: [
      ...titles.map((_, at) => topics[at] ?? ''),
      ...shows.map((each) => each.topics?.join() ?? ''),
    ],
    said: () => [...projectIds.map(facts.saidIn), ...shows.map(facts.saidWithin)],
  })
  const told = named.map((at) => at - titles.length)
  return told.every((at) => at >= 0) ? told : []
}

/** What of a plan a message refuses, and what else it says */
type Refusal = { places: number[]; left: Reading; /** Nothing comes for it. */ isGone?: boolean }

const ADDED = /\b(?:more|extra|further)\b/i
/** So many of its words tell which story somebody means, whatever it was asked for. */
const TELLING = 3

/** Whether a story is called so, or tells all that some words name */
function isCalled(
  words: string,
  { title, topics = [], ...part }: ToldStory,
  facts: Facts,
): boolean {
  const stems = tellingIn(words)
  const called = tellingStemsIn([title, ...topics].join(' '))
  const said = stems.length >= TELLING ? tellingStemsIn(facts.saidWithin(part)) : []
  return stems.length > 0 && stems.every((stem) => called.includes(stem) || said.includes(stem))
}

/** "Not the one with the cat" */
const REFUSED =
  /\b(?:not|without) ((?:the|that) (?:\p{L}+ )?(?:one|bit|part|story|clip)\b.*?)(?=\s+(?:that['’]?s|it['’]?s|because|and)\b|[.!?,;]|$)/giu

/** With what a message refuses in so many words, though nothing marks it */
export function withRefused(said: Reading): Reading {
  const { text, passages } = said
  const unmarked = [...text.matchAll(REFUSED)].flatMap(({ 0: all, 1: words = '', index }) => {
    const start = index + all.length - words.length
    const isMarked = passages.some(
      (each) => each.start < start + words.length && each.start + each.text.length > start,
    )
    return isMarked
      ? []
      : [{ mark: 'unwanted', text: words, start, likelihood: 1, contrary: 0 } as const]
  })
  return unmarked.length > 0 ? { ...said, passages: [...unmarked, ...passages] } : said
}

export function refusalIn(said: Reading, plan: Wish, facts: Facts): Refusal | undefined {
  const { text, passages, acts, subjects, looks } = said
  const all = [...plan.shows!.keys()]
  const isOfLook = (looks.aspect ?? looks.length ?? looks.level) !== undefined || said.ofSome
  const isOfClips = !isOfLook && !isTool(said) && !passages.some(isLength) && !acts.includes('ask')
  const refusedBy = (each: MarkedPassage): number[] => {
    if (each.mark === 'results')
      return isOfClips && !isKept(said, each) ? placesTold(each.text, plan, facts) : []
    if (each.mark !== 'unwanted') return []
    const behind = text.slice(each.start + each.text.length)
    const isOfOne =
      [CLOCK, /\bone\b/i].some((words) => words.test(each.text)) ||
      ONE.test(behind) ||
      namesPlace(each.text)
    if (!isOfOne && !NOT_THAT.test(text.slice(0, each.start))) return []
    const named = placesTold(each.text, plan, facts)
    // "Not the intro", where nobody says that word: it is what was told.
    const isOnly = all.length === 1 && facts.showing(each.text, true).length === 0
    return named.length > 0 || !isOnly ? named : all
  }
  // "Not the one about Ruth. The cat, and the band": a story that is wanted as well stays.
  const wantedToo = passages.flatMap((each) =>
    each.mark === 'wanted' ? all.filter((at) => isCalled(each.text, plan.shows![at]!, facts)) : [],
  )
  const refused = passages.map((each) => {
    const places = refusedBy(each)
    return [each, places.filter((at) => !wantedToo.includes(at))] as const
  })
  const places = [...new Set(refused.flatMap(([, named]) => named))]
  if (places.length > 0) {
    const own = refused.flatMap(([each, named]) => (named.length > 0 ? each : []))
    // "Not the crying one, just one new clip": that comes in its place.
    const isOfPlace = ({ mark, text: words }: MarkedPassage): boolean =>
      mark === 'kept' || (mark === 'further' && !ADDED.test(words))
    const left = passages.filter((each) => !own.includes(each) && !isOfPlace(each))
    return { places, left: { ...said, passages: left, struck: [] } }
  }
  const isDisliked =
    subjects.some((each) => each === 'dislike' || each === 'wrong') && !FILM.test(text)
  // "The goat one isn't funny"
  const mentioned = isDisliked
    ? (text.match(MENTIONED) ?? []).flatMap((words) => placesTold(words, plan, facts))
    : []
  if (mentioned.length > 0 && isOfClips)
    return { places: [...new Set(mentioned)], left: { ...said, passages: [] } }
  const isNaming = passages.some(({ mark }) =>
    /wanted|from|leftOut|results|count|further|some|kept/.test(mark),
  )
  const isPointing =
    (isDisliked || (REFUSING.test(text) && acts.includes('change'))) && POINTING.test(text)
  const isOfOthers = acts.includes('others') || isPointing
  if (!isNaming && isOfOthers && isOfClips) return { places: all, left: { ...said, passages: [] } }
  // "No, I mean where she measures the racks": what was told isn't that, unless all of it is said there.
  const wanted = passages
    .filter(({ mark }) => mark === 'wanted')
    .map((each) => tellingIn(each.text))
  const isOther = (at: number): boolean => {
    const own = tellingIn(facts.saidWithin(plan.shows![at]!))
    return wanted.some((stems) => stems.some((stem) => !own.includes(stem)))
  }
  const isCorrected = REFUSING.test(text) && wanted.length > 0 && said.struck.length > 0
  return isCorrected && all.length === 1 && isOther(0) ? { places: all, left: said } : undefined
}
