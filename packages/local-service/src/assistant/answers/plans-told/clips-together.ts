import type { Brief } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { lengthTold } from './new-looks-told.ts'

const { together, those } = REPLIES

/** More than these nobody reads through. */
const MOST_NAMES = 5

/** Which clips a plan puts together, in their order: “The storm” and “The dog”, one after the other */
export const togetherTold = (
  { clips = [] }: Brief,
  titleOf: (projectId: string) => string,
): string[] =>
  clips.flatMap(({ joins, lasting }) => {
    if (!joins) return []
    const names = joins.map(
      ({ projectId, title }) => `“${(projectId && titleOf(projectId)) || title}”`,
    )
    const length = lengthTold(lasting).map(({ told }) => `, ${told(1)}`)
    return filled(together.plan, {
      names:
        names.length > MOST_NAMES
          ? filled(those.many, { count: names.length })
          : new Intl.ListFormat('en').format(names),
      length: length.join(''),
    })
  })

/** What a plan does beside that */
export const withoutTogether = (brief: Brief): Brief => {
  const clips = brief.clips?.filter(({ joins }) => !joins)
  const joined = (brief.clips?.length ?? 0) - (clips?.length ?? 0)
  return joined > 0 ? { ...brief, clips, outputs: brief.outputs - joined } : brief
}
