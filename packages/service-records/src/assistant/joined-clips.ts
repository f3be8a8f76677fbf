import { type AgentBrief, type ForeseenResult, partsKeyOf, resultKeyOf } from './brief.ts'
import { clipsJoinedIn, clipsLeftIn, partsTogether } from './clip-story.ts'
import { isNewClip } from './clips-standing.ts'

type JoinedClips = NonNullable<NonNullable<AgentBrief['clips']>[number]['joins']>

/** What a plan puts together for a new clip, one after the other */
export function joinedFor(
  { clips = [], results = [] }: Pick<AgentBrief, 'clips' | 'results'>,
  clip: ForeseenResult,
): JoinedClips | undefined {
  const key = resultKeyOf(clip)
  const news = results.filter(({ projectId }) => !projectId)
  const looks = clips.filter(isNewClip)
  return looks[news.findIndex((each) => resultKeyOf(each) === key)]?.joins
}

/** The places of what each of these gives to a clip: one that was put together before gives several clips. */
export function placesJoined(joins: JoinedClips): number[][] {
  let count = 0
  return joins.map(({ parts }) => clipsJoinedIn(parts).map(() => count++))
}

/** What a plan puts together, with the clips that it gives in this order: of a single one, these are its own. */
export function joinsInOrder(joins: JoinedClips, order: number[]): JoinedClips {
  const places = placesJoined(joins)
  if (joins.length > 1) {
    const placeOf = (at: number): number => order.indexOf(places[at]![0]!)
    return [...joins.keys()]
      .toSorted((one, other) => placeOf(one) - placeOf(other))
      .map((at) => joins[at]!)
  }
  return joins.map((join) => {
    const clips = clipsJoinedIn(join.parts)
    return { ...join, parts: partsTogether(order.map((place) => clips[place]!)) }
  })
}

/** What a plan still puts together, by what is said in its clip */
export function joinsLeftIn(joins: JoinedClips, { story }: ForeseenResult): JoinedClips {
  if (!story?.whole || story.sentences.every(({ isSaid }) => isSaid)) return joins
  const left = clipsLeftIn(story)
  return joins.flatMap((join, at) => {
    const own = placesJoined(joins)[at]!
    const isWhole = story.sentences.every(({ isSaid, clip }) => isSaid || !own.includes(clip!))
    const parts = partsTogether(own.flatMap((place) => [left[place] ?? []]))
    return isWhole ? join : parts.length > 0 ? { ...join, parts } : []
  })
}

/** What a plan does with clips, where those are put together that somebody has left in */
export const clipsAsLeft = (plan: Pick<AgentBrief, 'clips' | 'results'>): AgentBrief['clips'] =>
  plan.clips?.map((clip) => {
    const { joins } = clip
    const shown = joins && plan.results?.find((each) => joinedFor(plan, each) === joins)
    return shown ? { ...clip, joins: joinsLeftIn(joins, shown) } : clip
  })

/** What is put together of others is called by the first of them. */
export const titleTogether = (title: string, others: number): string =>
  others > 0 ? `${title} + ${others} more` : title

/** By which of its clips one is called; nothing where it has a name of its own */
export const firstNameIn = (title?: string | null): string | undefined =>
  /^(.+) \+ \d+ more(?: \(\d+\))?$/.exec(title ?? '')?.[1]

/** What the first of those clips is called that somebody has left in one */
function nameOfFirst(clip: ForeseenResult, joins?: JoinedClips): string | undefined {
  const { names = [], sentences = [] } = clip.story ?? {}
  if (!joins)
    return firstNameIn(clip.title) && names[sentences.find(({ isSaid }) => isSaid)?.clip ?? 0]
  const [first] = joinsLeftIn(joins, clip)
  return first && clipsJoinedIn(first.parts).length === 1 ? first.title : undefined
}

/** A clip of which somebody has chosen what it is put together of */
export function titledAnew(clip: ForeseenResult, joins?: JoinedClips): ForeseenResult {
  const name = nameOfFirst(clip, joins)
  if (clip.isNamed || !name) return clip
  const title = titleTogether(name, clipsJoinedIn(clip.parts).length - 1)
  return { ...clip, title, headline: name }
}

type Shown = ForeseenResult['parts']

const wholeOf = ({ story, parts }: ForeseenResult): Shown => story?.whole ?? parts

/** The places in `before` of what follows one another now; nothing where these aren't the same clips */
function placesOf(before: Shown[], now: Shown[]): number[] | undefined {
  const known = before.map(partsKeyOf)
  const places = now.map(partsKeyOf).reduce<number[]>((all, key) => {
    return [...all, known.findIndex((each, at) => each === key && !all.includes(at))]
  }, [])
  return places.length === known.length && !places.includes(-1) ? places : undefined
}

/** A clip that was put together, with these clips of it one after the other, by their places */
export function clipInOrder(clip: ForeseenResult, order: number[]): ForeseenResult {
  const { story } = clip
  const shown = clipsJoinedIn(wholeOf(clip))
  const isOfThese = shown.length === order.length
  if (!isOfThese || order.every((place, at) => place === at)) return clip
  const parts = partsTogether(order.map((place) => shown[place]!))
  const sentences = order.flatMap((place, at) =>
    (story?.sentences ?? []).flatMap((each) => (each.clip === place ? { ...each, clip: at } : [])),
  )
  if (!story || sentences.length < story.sentences.length) return { ...clip, parts }
  const names = story.names && order.map((place) => story.names![place]!)
  const next = {
    ...story,
    sentences,
    ...(names && { names }),
    ...(story.whole && { whole: parts }),
  }
  return { ...clip, parts: story.whole ? partsTogether(clipsLeftIn(next)) : parts, story: next }
}

/** A clip with what it was put together of in the order that this version of it has */
export function orderedLike(clip: ForeseenResult, version: ForeseenResult): ForeseenResult {
  const [own, now] = [clip, version].map((each) => clipsJoinedIn(wholeOf(each)))
  return clipInOrder(clip, placesOf(own!, now!) ?? [])
}

/** A clip that was foreseen with its clips in one order, as it is with them in another one */
export function joinedInOrder(
  clip: ForeseenResult,
  before: JoinedClips,
  now: JoinedClips,
): ForeseenResult {
  const [own, next] = [before, now].map((joins) =>
    joins.flatMap(({ parts }) => clipsJoinedIn(parts)),
  )
  return clipInOrder(clip, placesOf(own!, next!) ?? [])
}
