import type { ClipsAfter, StoryAfter } from '@kavrix/request-reader'

import { isKept } from '../../clips-spoken-of/clips-spoken-of.ts'
import { speaksOfOthers } from '../../clips-spoken-of/number-words.ts'
import type { Facts } from '../../facts.ts'
import type { Latest, Wish } from '../../wish.ts'
import { clipsNamedOf } from '../named/clips-named.ts'
import { namesSaidIn } from '../named/names-said.ts'
import { asPlanned } from '../there/as-it-is.ts'
import type { Story } from '../there/stories-known.ts'

const CLAUSE = /[^,.;:!?]+/g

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
  const clauses = [...said.text.matchAll(CLAUSE)].filter(([words]) => speaksOfOthers(words))
  if (clauses.length === 0 || !acts.every((act) => act === 'others')) return after
  const { ids, clips } = clipsNamedOf(wish, facts)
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
  const there = asPlanned(stories).stories
  return {
    ...after,
    stories: after.stories.map((story, at): StoryAfter => {
      if (isAmong(stories[at]!, liked)) return there[at]!
      return isAmong(stories[at]!, going) ? { ...story, shapes: [] } : story
    }),
  }
}
