import { type AgentBrief, type ForeseenResult, resultKeyOf } from './brief.ts'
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

/** By which of its clips one is called; nothing where it has a name of its own */
export const firstNameIn = (title?: string | null): string | undefined =>
  /^(.+?)(?: \+ \d+ more)+(?: \(\d+\))?$/.exec(title ?? '')?.[1]

/** What is put together of others is called by the first of them, which may have been one of several itself. */
export function titleTogether(title: string, others: number): string {
  const name = firstNameIn(title) ?? title
  return others > 0 ? `${name} + ${others} more` : name
}
