import { type AgentBrief, type ForeseenResult, resultKeyOf } from './brief.ts'

type JoinedClips = NonNullable<NonNullable<AgentBrief['clips']>[number]['joins']>

/** The parts of each clip that one was put together of, or else all of its own */
export const clipsJoinedIn = <Shown extends { isJoint?: true }>(parts: Shown[]): Shown[][] =>
  parts.reduce<Shown[][]>((clips, part) => {
    if (clips.length === 0 || part.isJoint) return [...clips, [part]]
    return [...clips.slice(0, -1), [...clips.at(-1)!, part]]
  }, [])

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

/** A clip that was foreseen with its clips in one order, as it is with them in another one */
export function joinedInOrder(
  clip: ForeseenResult,
  before: JoinedClips,
  now: JoinedClips,
): ForeseenResult {
  // One that was put together before shows several.
  let count = 0
  const own = before.map(({ parts }) => clipsJoinedIn(parts).map(() => count++))
  const order = placesOf(before, now)?.flatMap((place) => own[place]!)
  const shown = clipsJoinedIn(clip.parts)
  if (!order || shown.length !== count || order.every((place, at) => place === at)) return clip
  const parts = order.flatMap((place, at) =>
    shown[place]!.map(({ isJoint: _before, ...part }, piece) =>
      at > 0 && piece === 0 ? { ...part, isJoint: true as const } : part,
    ),
  )
  const { story } = clip
  const sentences = order.flatMap((place, at) =>
    (story?.sentences ?? []).flatMap((each) => (each.clip === place ? { ...each, clip: at } : [])),
  )
  const isToldByClips = sentences.length === story?.sentences.length
  return { ...clip, parts, ...(isToldByClips && { story: { ...story, sentences } }) }
}
