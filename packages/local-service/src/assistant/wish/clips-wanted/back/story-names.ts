import type { Facts } from '../../facts.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import type { StoryShown } from './stories-shown.ts'

/** Each story as if it were one clip, by all that its clips are called and tell, also those that went */
export function storyNamesOf(stories: StoryShown[], facts: Facts): NamedClips {
  const clips = stories.map(({ clips: there, former }) =>
    facts.resultsOf([...former, ...there].map(({ projectId }) => projectId)),
  )
  return {
    titles: clips.map(({ titles }) => titles.join('. ')),
    topics: clips.map(({ topics = [] }) => topics.filter(Boolean).join(', ')),
    said: () => clips.map(({ projectIds }) => projectIds.map(facts.saidIn).join(' ')),
    meant: (name) => clips.map(({ projectIds }) => Math.max(0, ...facts.meantIn(name, projectIds))),
  }
}
