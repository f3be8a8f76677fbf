import { wordsIn } from '../../../../english/words.ts'
import { countNamed, isMood, shapeIn } from '../../../../requests/index.ts'
import type { JoinedClip } from '../../../../runs/brief.ts'
import { mostOf } from '../../clips-wanted/shown/look-of-plan.ts'
import type { Facts } from '../../facts.ts'
import { isOfJoined } from '../../joined-clips/joined-named.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { aboutIn, isOfSeveral, placesCalled } from '../../named-clips/clips-about.ts'
import { OTHERS } from '../../named-clips/clips-grouped.ts'
import { placedIn } from '../../named-clips/clips-placed.ts'
import { namesNone, placesNamed } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { orderTold, type Told } from '../../sequence/order-told.ts'
import { kindNamed, ofKindCalled } from '../compilations.ts'
import { type Joinable, storiesCalled, withStories } from '../joinable-clips.ts'
import { isSame, joinNamed } from '../stories-found.ts'
import type { StoryName } from '../stories-ordered.ts'
import { PER_FILM, SEVERAL_JOINED } from './joining-said.ts'
import { isKind, isLeftOut, namesListedIn } from './names-listed.ts'

/** Some words that name clips or stories, with the places of these */
type Named = StoryName & { places: number[] }

/** What may be put together, and the places of those finished clips that are meant by "all" and by "the rest" */
export type Listable = Joinable & { all: number[]; rest: number[] }

const unique = (places: number[]): number[] => [...new Set(places)]

/** The words by which somebody tells one clip of a few, "the last horse" */
const wordsOf = (name: string): string[] =>
  wordsIn(name).filter((word) => !/^(?:the|a|an|my|our|very|ones?|clips?|story|bit)$/i.test(word))

const filmOf = (
  name: string,
  { filmCalled, films = [] }: NamedClips,
  among: number[],
): number[] => {
  const stems = tellingIn(name)
  const film = stems.length > 0 ? filmCalled?.(stems) : undefined
  return film ? among.filter((at) => films[at]?.includes(film)) : []
}

/** Which of some clips a name means that were named together before it */
function placesWithin(name: string, group: number[], names: NamedClips): number[] {
  const titles = names.titles.map((title, at) =>
    wordsIn(`${title} ${names.topics?.[at] ?? ''}`.toLowerCase()),
  )
  const words = wordsOf(name.toLowerCase())
  const called = group.filter((at) => words.every((word) => titles[at]!.includes(word)))
  if (words.length > 0 && called.length === 1) return called
  const ofFilm = filmOf(name, names, group)
  if (ofFilm.length > 0) return ofFilm
  if (tellingIn(name).length === 0) return placedIn(name, group)
  const about = aboutIn(name, group, { ...names, meant: undefined })
  return about.length === 1 ? about : []
}

const ALL = /\b(?:all|every\w*|them|these|those|they)\b/iu

/** "My finished upright clips" are all that are upright. */
const READY = /\b(?:finished|existing|current|ready)\b ?/iu

const CLIPS = /^\W*(?:all|every)\b[^,]*\b(?:stories|clips|videos|ones)\W*$/iu

/** The finished clips that a name means which may mean several: "all the upright ones", "the three tips", "1 to 4" */
function groupMeant(name: string, known: Listable): number[] {
  const { names, all, rest } = known
  if (OTHERS.test(name)) return rest
  const count = countNamed(name)
  // "All four", of which one goes by itself
  if (ALL.test(name) && namesNone(name) && count === known.singles.length) return known.singles
  if (namesNone(name)) {
    const own = placesNamed(name, names).filter((at) => all.includes(at))
    return count === all.length || (count === undefined && own.length !== 1) ? all : own
  }
  const told = name.replace(READY, '')
  if (CLIPS.test(told) && tellingIn(told.replace(/\bstories\b/iu, '')).length === 0) return all
  const shape = shapeIn(told)
  const alike = all.filter((at) => known.shapes[at] === shape)
  // "All four upright clips", of which none is named by its place
  const isOfShape = tellingIn(told).length === 0 && !/\b(?:first|last)\b/iu.test(told)
  if (shape && isOfShape && (count ?? alike.length) === alike.length) return alike
  const places = placesNamed(told, names).filter((at) => all.includes(at))
  return isMood(name) && ALL.test(name) && places.length < 2 ? all : places
}

/** Of a story that is there in several shapes, the clip in the usual one */
function inUsualShape(places: number[], { names: { titles }, shapes }: Listable): number[] {
  const isOfOne = places.every((at) => titles[at] === titles[places[0]!])
  const usual = places.find((at) => shapes[at] === mostOf(shapes))
  return isOfOne && places.length > 1 ? [usual ?? places[0]!] : places
}

/** "The two trailers" */
function compiledMeant(name: string, { titles, together = [] }: NamedClips): number[] {
  const kind = isOfSeveral(name) ? kindNamed(name) : undefined
  const own = together.map((at) => kindNamed(titles[at]!))
  const places = kind ? ofKindCalled(kind, own).map((at) => together[at]!) : []
  return places.length > 1 && places.length === (countNamed(name) ?? places.length) ? places : []
}

/** The places of what a name means, behind which stories come that no clip shows yet; none where nobody can tell */
function placesMeant(
  name: StoryName,
  known: Listable,
  joins: JoinedClip[],
  facts: Facts,
): number[] {
  const { names } = known
  // "The long one and the loaf in one"
  const long = isOfJoined(name.text) ? names.together?.at(-1) : undefined
  if (long !== undefined) return [long]
  const compiled = compiledMeant(name.text, names)
  if (compiled.length > 0) return compiled
  const called = inUsualShape(
    placesCalled(name.text, names).filter((at) => known.all.includes(at)),
    known,
  )
  if (called.length === 1 && (countNamed(name.text) ?? 1) === 1) return called
  const isGroup = tellingIn(name.text).length === 0 || isOfSeveral(name.text) || isMood(name.text)
  const group = isGroup ? groupMeant(name.text, known) : []
  const isSaid = placesNamed(name.text, { ...names, meant: undefined }).length > 0
  // "Bees" may be those of a story that no clip shows, whatever else comes close to them.
  const isGuessed = group.length === 1 && tellingIn(name.text).length > 0 && !isSaid
  if (group.length > 0 && !isGuessed) return group
  const join = joinNamed(name, known, facts)
  if (!join) return []
  const at = joins.findIndex((each) => isSame(join, each))
  return [at < 0 ? joins.push(join) - 1 : at]
}

/** Clips in the order in which a text names them: those that it names as a group come as they did, but for what it says of single ones. */
function placesListed(order: string, named: Named[], group: number[]): number[] {
  const single = named
    .filter(({ places }) => places.length < group.length || group.length === 0)
    .flatMap((each) => each.places)
  const places = unique([...single, ...group])
  const isWhole = single.length >= group.length
  return isWhole || /\bstart|\bfirst\b.*\bthen\b/iu.test(order)
    ? places
    : unique([...group, ...places])
}

/** "The storm and the dog: join them" */
const POINTING = /^(?:them|these|those|both)$/iu

/** "Three tips: …", "… the two singles from before" */
const isCountOf = ({ text }: StoryName, { length }: StoryName[]): boolean =>
  isOfSeveral(text) && countNamed(text) === length - 1
const OLD_ONES = /\b(?:singles?|clips|ones|videos)(?: (?:from|of) before)?\W*$/iu

/** "Both stories", "the best tips": how many or what those are that are named one by one */
const onlyCounts = (order: string, name: StoryName, names: StoryName[], known: Listable): boolean =>
  (POINTING.test(name.text) && names.indexOf(name) > 1) ||
  (names.length > 2 &&
    (/\bstories\b/iu.test(name.text) ||
      isKind(name) ||
      (isCountOf(name, names) && OLD_ONES.test(name.text)) ||
      (isCountOf(name, names) && /^[^,]*:/u.test(order.slice(name.start + name.text.length))) ||
      (namesNone(name.text) && groupMeant(name.text, known).length === 0)))

const NUMBERS = /\border\b:? ((?:\d+\b(?:[\s,>–-]+|(?=[.;!?]|$))(?:(?:and|then) )?){2,})/i

/** "In the order 5, 3, 1": the places that a text lists by their numbers; nothing where it lists none */
function numbersInOrder(text: string, { titles }: NamedClips): number[] | undefined {
  const [, list] = NUMBERS.exec(text) ?? []
  const places = [...new Set(list?.match(/\d+/g)?.map((number) => Number(number) - 1))]
  return places.length > 1 && places.every((at) => at in titles) ? places : undefined
}

/** "The storm and the dog in one, with the dark one first" names no third one. */
const PLACED =
  /^,? (?:(?:should|must|can|goes|comes|to|be|come|go) )*(?:first|last|at the (?:start|beginning|end|front|back))\b/iu

/** The clips and stories that an order lists, in their order; nothing where nobody can tell what one of its names means */
function listOf(order: string, names: StoryName[], known: Listable, facts: Facts) {
  const joins = [...known.joins]
  const listed = numbersInOrder(order, known.names)
  if (listed) return listed.map((at) => joins[at]!)
  // "All in one video"
  if (names.length === 0 && ALL.test(order)) return known.all.map((at) => joins[at]!)
  const named: Named[] = []
  const out: number[] = []
  let group: number[] = []
  for (const name of names) {
    if (onlyCounts(order, name, names, known)) continue
    const before = named.flatMap((each) => each.places)
    const isAgain = before.length > 1 && PLACED.test(order.slice(name.start + name.text.length))
    const among = group.length > 1 ? group : isAgain ? before : []
    const stories = storiesCalled(joins.slice(known.joins.length), facts)
    const all = isAgain ? withStories(known.names, stories) : known.names
    const within = among.length > 1 ? placesWithin(name.text, among, all) : []
    const places = within.length > 0 ? within : placesMeant(name, known, joins, facts)
    if (places.length === 0) return undefined
    if (isLeftOut(order, name)) {
      out.push(...places)
      continue
    }
    if (places.length > 1 && group.length === 0) group = places
    named.push({ ...name, places })
  }
  const usual = placesListed(order, named, group).filter((at) => !out.includes(at))
  const told = named.flatMap(({ text, start, places: [at, ...others] }): Told | [] =>
    others.length > 0 ? [] : { at: at!, start, end: start + text.length },
  )
  const places = orderTold(order, { names: known.names, usual, told }) ?? usual
  return places.length > 1 ? places.map((at) => joins[at]!) : undefined
}

/** Names between which nothing stands but a plus: "1+2 and 3+4" */
function namesLinked(order: string, names: StoryName[]): StoryName[][] {
  return names.reduce<StoryName[][]>((all, name) => {
    const last = all.at(-1)?.at(-1)
    const between = last && order.slice(last.start + last.text.length, name.start)
    return between && /^\s*[+&]\s*$/.test(between)
      ? [...all.slice(0, -1), [...all.at(-1)!, name]]
      : [...all, [name]]
  }, [])
}

const KNOWN =
  /^\W*(?:the|my|our|all|both|these|those|every\w*|them|clips?|numbers?|videos?|first|last|finished|singles?|others?|\d+\W*(?:$|to|-|–|&|and|,))/iu

/** What each clip shows that an order puts together; nothing where it can't be told for all of them */
export function clipsListedIn(
  order: string,
  known: Listable,
  facts: Facts,
): JoinedClip[][] | undefined {
  const { films = [] } = known.names
  if (PER_FILM.test(order)) {
    const groups = [...Map.groupBy(known.all, (at) => films[at]?.[0]).values()]
    const isOfEach = groups.length > 1 && groups.every(({ length }) => length > 1)
    return isOfEach ? groups.map((places) => places.map((at) => known.joins[at]!)) : undefined
  }
  const names = namesListedIn(order)
  const [name, other] = names
  // "3 sad stories" are none that somebody has, but "the 3 sad ones" are.
  if (name && !other && isOfSeveral(name.text) && !KNOWN.test(name.text)) return undefined
  const linked = SEVERAL_JOINED.test(order) ? namesLinked(order, names) : [names]
  const lists = linked.map((each) => listOf(order, each, known, facts))
  return lists.every((list) => list !== undefined) ? lists : undefined
}

/** The names that an order lists of which somebody can tell what they mean */
export const namesKnownIn = (order: string, known: Listable, facts: Facts): string[] =>
  namesListedIn(order).flatMap((name) =>
    placesMeant(name, known, [...known.joins], facts).length > 0 ? name.text : [],
  )
