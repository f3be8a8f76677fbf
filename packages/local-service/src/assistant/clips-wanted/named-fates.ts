import type { KnownStory, Outcome } from '@kavrix/request-reader'

import type { NamedThere } from './named-there.ts'
import type { Story } from './stories-known.ts'

/** What is known of each story, of whose clips only those count that a message may mean */
export const withFates = (
  known: KnownStory[],
  stories: Story[],
  { meant, staying }: NamedThere,
): KnownStory[] =>
  known.map((each, at) => {
    const { clips } = stories[at]!
    if (clips.length === 0) return each
    const own = clips.filter(
      ({ projectId }) => !staying.includes(projectId) && (meant?.has(projectId) ?? true),
    )
    if (own.length === 0) return { ...each, fate: 'stays' }
    const shapes = own.map(({ shape }) => shape)
    return { ...each, there: shapes, planned: shapes, fate: meant?.get(own[0]!.projectId) }
  })

/** With the clips of each story that a message doesn't mean, which stay beside those that it does */
export const withOthersOf = (after: Outcome, known: KnownStory[], stories: Story[]): Outcome => ({
  ...after,
  stories: after.stories.map((story, at) => {
    const others = stories[at]!.known.there.filter((shape) => !known[at]!.there.includes(shape))
    return { ...story, shapes: [...new Set([...story.shapes, ...others])] }
  }),
})
