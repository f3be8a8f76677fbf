import type { ClipsAfter, StoryAfter } from '@kavrix/request-reader'

import { NONE } from '../../clips-spoken-of/clips-meant.ts'
import { isKept } from '../../clips-spoken-of/clips-spoken-of.ts'
import { othersCounted, speaksOfOthers } from '../../clips-spoken-of/number-words.ts'
import type { PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { placesMentioned } from '../../named-clips/clips-mentioned.ts'
import type { Latest, Wish } from '../../wish.ts'
import { clipsNamedOf } from '../named/clips-named.ts'
import { namesSaidIn } from '../named/names-said.ts'
import { asPlanned } from '../there/as-it-is.ts'
import type { Story } from '../there/stories-known.ts'

const CLAUSE = /[^,.;:!?]+/g
/** "She likes the goat and nothing else", "only the goat works for us" */
const ALONE = /\b(?:only|nothing else|no others?)\b/i
const LIKING = /\b(?:lik|lov|work|good|great|fine|nice|lovely|perfect|usable)\p{L}*/iu

/** The places of those that somebody likes, where they like no other one; "none of these made me laugh" likes none. */
function onlyLiked(clauses: string[], clips: PresentPlan): number[] | undefined {
  if (clauses.some((each) => NONE.test(each))) return []
  const liking = clauses.filter((each) => ALONE.test(each) && LIKING.test(each))
  const places = liking.flatMap((each) => placesMentioned(each, clips) ?? [])
  return places.length > 0 ? places : undefined
}

/**
 * "The goat is great, the other two he'd rather have others": whoever wants others for clips that the same clause names
 * keeps none of these, and all that they like.
 */
export function withNamedExchanged(
  after: ClipsAfter,
  wish: Wish,
  { acts, said }: Latest,
  stories: Story[],
  facts: Facts,
): ClipsAfter {
  const all = [...said.text.matchAll(CLAUSE)]
  const clauses = all.filter(([words]) => speaksOfOthers(words))
  if (clauses.length === 0 || !acts.includes('others')) return after
  const { ids, clips } = clipsNamedOf(wish, facts)
  const there = asPlanned(stories).stories
  const alone = onlyLiked(
    all.map(([words]) => words),
    clips,
  )
  const left = ids.length - (alone?.length ?? 0)
  if (alone && (othersCounted(said.text) ?? left) === left) {
    const isStaying = (story: Story): boolean =>
      story.clips.some(({ projectId }) => alone.includes(ids.indexOf(projectId)))
    return {
      ...after,
      stories: after.stories.map((story, at): StoryAfter => {
        if (isStaying(stories[at]!)) return there[at]!
        return stories[at]!.clips.length > 0 ? { ...story, shapes: [] } : story
      }),
    }
  }
  if (!acts.every((act) => act === 'others')) return after
  const { names, places } = namesSaidIn(said, clips)
  const isOfOthers = (start: number): boolean =>
    clauses.some(({ index, 0: words }) => start >= index && start < index + words.length)
  const liked = names.filter((name) => isKept(said, name))
  const going = names.filter((name) => !liked.includes(name) && isOfOthers(name.start))
  const isAmong = (story: Story, some: typeof names): boolean =>
    story.clips.length > 0 &&
    story.clips.every(({ projectId }) =>
      some.some((name) => places.get(name)!.includes(ids.indexOf(projectId))),
    )
  // "Others for the last two, but these stay in the list" wants them beside those that are there.
  const isAny = stories.some((story) => isAmong(story, going))
  if (!isAny || stories.some((each) => isAmong(each, going) && isAmong(each, liked))) return after
  return {
    ...after,
    stories: after.stories.map((story, at): StoryAfter => {
      if (isAmong(stories[at]!, liked)) return there[at]!
      return isAmong(stories[at]!, going) ? { ...story, shapes: [] } : story
    }),
  }
}
