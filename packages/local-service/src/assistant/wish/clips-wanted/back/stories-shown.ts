import { earlierIn } from '../../clip-set/clips-gone.ts'
import { isPutTogether } from '../../clips-together/put-together.ts'
import type { Facts } from '../../facts.ts'
import type { Wish } from '../../wish.ts'
import { SHAPES } from '../there/planned.ts'
import type { Clip, Story } from '../there/stories-known.ts'
import { isSameStory } from '../there/story-groups.ts'

/** A story with all clips that show it or did, whatever their shape and length */
export type StoryShown = Pick<Story, 'clips' | 'former'>

/** The stories that clips show or did, those that went last behind the others */
export function storiesShown(there: Wish, facts: Facts): StoryShown[] {
  const set = there.results!.projectIds
  const { projectIds, shapes, lengthsMs } = facts.resultsOf([...set, ...earlierIn(there)])
  const groups: Clip[][] = []
  for (const [at, projectId] of projectIds.entries()) {
    const clip = { projectId, shape: SHAPES[shapes[at]!], lengthMs: lengthsMs?.[at] ?? 0 }
    const parts = facts.partsOf(projectId)
    const isTogether = isPutTogether(projectId, facts)
    const own = groups.find(
      ([first]) =>
        isPutTogether(first!.projectId, facts) === isTogether &&
        isSameStory(facts.partsOf(first!.projectId), parts),
    )
    if (own) own.push(clip)
    else groups.push([clip])
  }
  const isThere = ({ projectId }: Clip): boolean => set.includes(projectId)
  return groups.map((all) => ({
    clips: all.filter(isThere),
    former: all.filter((each) => !isThere(each)),
  }))
}
