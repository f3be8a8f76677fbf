import type { Outcome, StoryAfter } from '@kavrix/request-reader'

import { isMood, type MarkedPassage, type Reading } from '../../../../requests/index.ts'
import { isToldBy } from '../shown/new-stories.ts'
import { isUntold, type Story } from '../there/stories-known.ts'

/** A message that refuses a story gets no clip of it, however near it is to what it wants: another one comes. */
export function withoutRefused<After extends Outcome>(
  after: After,
  stories: Story[],
  { passages }: Reading,
): After {
  const named = (mark: MarkedPassage['mark']): string[] =>
    passages.flatMap((each) => (each.mark === mark && !isMood(each.text) ? each.text : []))
  const [unwanted, wanted] = [named('unwanted'), named('wanted')]
  const isRefused = (story: Story): boolean =>
    isUntold(story) &&
    unwanted.some((words) => isToldBy(words, story.known)) &&
    !wanted.some((words) => isToldBy(words, story.known))
  const gone = after.stories.filter(
    ({ shapes }, at) => shapes.length > 0 && isRefused(stories[at]!),
  )
  return {
    ...after,
    stories: after.stories.map((story): StoryAfter =>
      gone.includes(story) ? { ...story, shapes: [] } : story,
    ),
    added: after.added + gone.length,
  }
}
