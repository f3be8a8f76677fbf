import { type AgentBrief, type ForeseenResult, resultKeyOf } from './brief.ts'
import { clipsJoinedIn, clipsLeftIn, partsTogether } from './clip-story.ts'

type JoinedClips = NonNullable<NonNullable<AgentBrief['clips']>[number]['joins']>

/** What a plan puts together for a new clip, one after the other */
export function joinedFor(
  { clips = [], results = [] }: Pick<AgentBrief, 'clips' | 'results'>,
  clip: ForeseenResult,
): JoinedClips | undefined {
  const key = resultKeyOf(clip)
  const news = results.filter(({ projectId }) => !projectId)
  const looks = clips.filter(({ becomes }) => becomes === 'new' || becomes === 'joined')
  return looks[news.findIndex((each) => resultKeyOf(each) === key)]?.joins
}

/** The places in `before` of what follows one another now; nothing where these aren't the same clips */
function placesOf(before: JoinedClips, now: JoinedClips): number[] | undefined {
  const known = before.map(({ parts }) => JSON.stringify(parts))
  const places = now.map(({ parts }) => known.indexOf(JSON.stringify(parts)))
  const isOfSame = new Set(places).size === before.length && !places.includes(-1)
  return isOfSame && places.length === before.length ? places : undefined
}

/** The places of what each of these gives to a clip: one that was put together before gives several clips. */
export function placesJoined(joins: JoinedClips): number[][] {
  let count = 0
  return joins.map(({ parts }) => clipsJoinedIn(parts).map(() => count++))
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

/** A clip of which somebody has chosen what it is put together of */
export function titledAnew(clip: ForeseenResult, joins: JoinedClips): ForeseenResult {
  const [first] = joinsLeftIn(joins, clip)
  if (!first?.title || clipsJoinedIn(first.parts).length > 1) return clip
  const title = titleTogether(first.title, clipsJoinedIn(clip.parts).length - 1)
  return { ...clip, title, headline: first.title }
}

/** A clip that was foreseen with its clips in one order, as it is with them in another one */
export function joinedInOrder(
  clip: ForeseenResult,
  before: JoinedClips,
  now: JoinedClips,
): ForeseenResult {
  const { story } = clip
  const own = placesJoined(before)
  const order = placesOf(before, now)?.flatMap((place) => own[place]!)
  const shown = clipsJoinedIn(story?.whole ?? clip.parts)
  const isOfThese = shown.length === own.flat().length
  if (!order || !isOfThese || order.every((place, at) => place === at)) return clip
  const parts = partsTogether(order.map((place) => shown[place]!))
  const sentences = order.flatMap((place, at) =>
    (story?.sentences ?? []).flatMap((each) => (each.clip === place ? { ...each, clip: at } : [])),
  )
  if (!story || sentences.length < story.sentences.length) return { ...clip, parts }
  const next = { ...story, sentences, ...(story.whole && { whole: parts }) }
  const ordered = { ...clip, parts: story.whole ? partsTogether(clipsLeftIn(next)) : parts }
  return titledAnew({ ...ordered, story: next }, now)
}
