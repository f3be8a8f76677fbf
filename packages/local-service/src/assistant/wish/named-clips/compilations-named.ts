import type { Compilation, Successors } from '@kavrix/service-records'

import { isMade } from '../../../runs/brief.ts'
import { ofKindCalled, withCompilationsCalled } from '../clips-together/compilations.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { clipsNumbered } from './clips-described.ts'

/** "In full, beside the teaser": what stays beside a longer one of its story is the short one. */
const BESIDE =
  /(?<=\b(?:beside|next to|alongside|in addition to) )(?:the|this|that|my|our) (?:(?:short|little|first|old|finished) )?(?:teaser|trailer)\b/gi

/** The clips that show the best of many stories, also those that came in the place of one, by what each is called */
export function compilationsAfter(
  wish: Wish,
  projectIds: string[],
  successors: Successors,
): Record<string, Compilation> {
  const { clips = [], compilations = {} } = wish
  const form = formOf(wish)
  const ofForm = form === 'teaser' || form === 'summary' ? form : undefined
  const made = clips.filter(isMade)
  const isChanged = ({ becomes }: (typeof made)[0]): boolean => becomes === 'changed'
  // A run makes those first that it only changes.
  const inTurn = [...made.filter(isChanged), ...made.filter((clip) => !isChanged(clip))]
  const news = projectIds.flatMap((id, at): [string, Compilation][] => {
    const { compilation, projectId = '' } = inTurn[at] ?? {}
    const gone = Object.keys(successors).find((each) => successors[each] === id) ?? ''
    const kind = compilation ?? compilations[projectId] ?? compilations[gone] ?? ofForm
    return kind ? [[id, kind]] : []
  })
  return { ...compilations, ...Object.fromEntries(news) }
}

/** Beside other clips, "the teaser" and "the best-of" are called by their numbers. */
export function withCompilationsNumbered(text: string, there: Wish, facts: Facts): string {
  const { results, compilations = {} } = there
  if (formOf(there) !== 'clips') return text
  const kinds = results!.projectIds.map((id) => compilations[id])
  return withCompilationsCalled(
    kinds.includes('teaser') ? text.replaceAll(BESIDE, 'the short one') : text,
    (kind) => {
      const own = ofKindCalled(kind, kinds)
      // Whatever was put together last may be called so.
      const last = results!.projectIds.findLastIndex((id) => isPutTogether(id, facts))
      return clipsNumbered(own.length > 0 || last < 0 ? own : [last]) || undefined
    },
  )
}
