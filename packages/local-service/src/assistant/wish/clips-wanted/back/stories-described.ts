import { SHAPE, shapeIn } from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { withoutNextTo } from '../../finished-clips/versions-kept.ts'
import type { Wish } from '../../wish.ts'
import type { StoryShown } from './stories-shown.ts'
import { backFor } from './version-meant.ts'

const SEVERAL = new RegExp(String.raw`\b(?:ones|versions|clips|videos|${SHAPE}s)\b`, 'i')

/**
 * "Could we go back to the long upright version?": the only story whose clip has had a version as somebody describes it, or
 * of several the one that has changed last. "The wide ones back" are all that were wide. Nothing where nobody can tell.
 */
export function storiesDescribed(
  text: string,
  stories: StoryShown[],
  there: Wish,
  facts: Facts,
): number[] | undefined {
  const words = withoutNextTo(text)
  const { newest = [] } = there
  const backs = stories.map((story) => backFor(story, words, there, facts))
  const shown = [...stories.keys()].filter((at) => backs[at] && stories[at]!.clips.length > 0)
  if (SEVERAL.test(words) && shapeIn(words)) return shown.length > 0 ? shown : undefined
  const versions = shown.filter((at) => backs[at]!.now !== undefined)
  const last = versions.filter((at) =>
    stories[at]!.clips.some(({ projectId }) => newest.includes(projectId)),
  )
  return [versions, last].find(({ length }) => length === 1)
}
