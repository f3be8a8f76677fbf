import type { KnownStory, Outcome, StoryAfter } from '@kavrix/request-reader'

import type { NamedThere } from './named-there.ts'
import { type Clip, isUntold, type Story } from './stories-known.ts'

/** The clips of a story of which only a network can tell what a message makes of them */
const openOf = ({ clips }: Story, { meant, sure, staying }: NamedThere): Clip[] =>
  clips.filter(
    ({ projectId }) =>
      !staying.includes(projectId) && !sure.has(projectId) && (meant?.has(projectId) ?? true),
  )

/** What is known of each story, of whose clips only those count that are left open */
export const withFates = (known: KnownStory[], stories: Story[], named: NamedThere): KnownStory[] =>
  known.map((each, at) => {
    const story = stories[at]!
    if (story.clips.length === 0)
      return named.isAll && isUntold(story) ? { ...each, fate: 'stays' } : each
    const open = openOf(story, named)
    if (open.length === 0) return { ...each, fate: 'stays' }
    const shapes = open.map(({ shape }) => shape)
    const fate = named.meant?.get(open[0]!.projectId)
    return { ...each, there: shapes, planned: shapes, fate }
  })

/** With the clips of each story that nothing leaves open: as they are, or as a message surely wants them */
export const withNamed = (after: Outcome, stories: Story[], named: NamedThere): Outcome => ({
  added: named.isAll ? 0 : after.added,
  stories: after.stories.map((story, at): StoryAfter => {
    const { clips } = stories[at]!
    if (clips.length === 0) return story
    const open = openOf(stories[at]!, named)
    const left = clips.filter((clip) => !open.includes(clip))
    const shapes = left.flatMap(({ projectId, shape }) => {
      const change = named.sure.get(projectId)
      return change?.isOut ? [] : (change?.shape ?? shape)
    })
    const extent = left.flatMap(({ projectId }) => named.sure.get(projectId)?.extent ?? [])[0]
    return {
      shapes: [...new Set([...(open.length > 0 ? story.shapes : []), ...shapes])],
      extent: extent ?? story.extent,
    }
  }),
})
