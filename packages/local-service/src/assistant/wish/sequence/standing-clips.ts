import { clipsStanding, type Standing, standingAfter } from '@kavrix/service-records'

import { doOverlap } from '../../../choosing/index.ts'
import { filmWordOf } from '../../../film-names/film-words.ts'
import { clipsThat, isMade, type PlannedClip, type ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import { type NamedClips, withNames } from '../named-clips/clip-names.ts'
import type { Wish } from '../wish.ts'

export type Story = Pick<ToldStory, 'mediaId' | 'startMs' | 'endMs' | 'title' | 'topics'>

/** A clip as it stands once a plan is carried out */
export type StandingClip = {
  /** A finished one keeps it, whatever is made of it. */
  id: string
  at: Standing
  projectId?: string
  story?: Story
  /** The clip that goes for it */
  instead?: string
  /** It comes by what was ordered last. */
  isBrought: boolean
}

const isSame = (one: Story, other: Story): boolean =>
  one.mediaId === other.mediaId && doOverlap(one, other)

/** Whether one stands in another plan for the same: what comes for a clip stands for that, whatever it tells. */
export const isSameClip = (one: StandingClip, other: StandingClip): boolean =>
  (one.instead ?? one.id) === (other.instead ?? other.id) ||
  // A story may be told shorter.
  Boolean(
    !one.instead && !other.instead && one.story && other.story && isSame(one.story, other.story),
  )

/** All clips in the order in which a plan leaves them, with the stories of its new ones; those that are `known` were there before. */
export function clipsStandingIn(
  clips: PlannedClip[],
  stories: Story[] = [],
  known: Story[] = [],
): StandingClip[] {
  const made = clips.filter(isMade)
  const added = made.filter(({ becomes }) => becomes !== 'changed').length
  const going = clipsThat({ clips }, 'replaced')
  return standingAfter({ clips, outputs: made.length }).map((at): StandingClip => {
    const own = typeof at === 'string' ? at : made[at]!.projectId
    if (own) {
      const isBack = clips.some(({ projectId, isBack }) => projectId === own && isBack)
      const isVersion = typeof at === 'number' && made[at]!.isBeside === true
      const id = isVersion ? `${own} ${made[at]!.aspect}` : own
      return { id, at, projectId: own, isBrought: isBack || isVersion }
    }
    const before = made.slice(0, at as number)
    const story = isNew(made[at as number]!) ? stories[before.filter(isNew).length] : undefined
    const place = before.filter(({ becomes }) => becomes !== 'changed').length
    return {
      // A story may come in two shapes.
      id: story
        ? `${story.mediaId} ${story.startMs} ${made[at as number]!.aspect}`
        : `${made[at as number]!.becomes} ${place}`,
      at,
      story,
      instead: added > going.length ? undefined : going[place],
      isBrought: !story || !known.some((each) => isSame(each, story)),
    }
  })
}

export const isOfFilm = (
  { projectId, story }: StandingClip,
  film: string,
  { filmsIn }: Facts,
): boolean =>
  projectId ? filmsIn(projectId).includes(film) : !!story && filmWordOf(story.mediaId) === film

/** The same by all that people call them by */
export function namesStanding(clips: StandingClip[], facts: Facts): NamedClips {
  const ids = clips.flatMap(({ projectId = [] }) => projectId)
  const finished = withNames(facts.resultsOf(ids), facts)
  const said = finished.said!()
  const places = clips.map(({ projectId }) => finished.projectIds.indexOf(projectId ?? ''))
  const isWhole = places.every((at) => at >= 0)
  const stories = clips.map(({ story }) => story)
  const of = (values: string[] | undefined, own: (story?: Story) => string): string[] =>
    places.map((at, clip) => (at < 0 ? own(stories[clip]) : (values?.[at] ?? '')))
  return {
    titles: of(finished.titles, (story) => story?.title ?? ''),
    topics: of(finished.topics, (story) => story?.topics?.join(', ') ?? ''),
    shapes: isWhole ? places.map((at) => finished.shapes[at]!) : undefined,
    lengthsMs: places.flatMap((at, clip) => {
      const { startMs = 0, endMs = 0 } = stories[clip] ?? {}
      return at < 0 ? endMs - startMs : (finished.lengthsMs?.[at] ?? [])
    }),
    together: places.flatMap((at, clip) => (finished.together!.includes(at) ? clip : [])),
    likenessTo: isWhole ? finished.likenessTo : undefined,
    added: clips.flatMap(({ isBrought }, at) => (isBrought ? at : [])),
    said: () => of(said, (story) => (story ? facts.saidWithin(story) : '')),
  }
}

/** A plan that leaves its clips standing so */
export function standingSo(plan: Wish, order: StandingClip[]): Wish {
  const { shows } = plan
  const clips = clipsWanted(plan)
  const made = clips.filter(isMade)
  const news = made.filter(isNew)
  const standing = order.map(({ at }) => at)
  const next = clipsStanding({ clips, outputs: made.length }, standing)
  const places = next.made.flatMap((at) =>
    isNew(made[at]!) ? made.slice(0, at).filter(isNew).length : [],
  )
  return {
    ...plan,
    clips: plan.clips || plan.before?.isDone ? next.clips : plan.clips,
    shows: shows?.length === news.length ? places.map((at) => shows[at]!) : shows,
  }
}
