import type { Brief } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { lengthTold } from './new-looks-told.ts'

const { together, those, shapes } = REPLIES
const list = new Intl.ListFormat('en')

/** More than these nobody reads through. */
const MOST_NAMES = 5

/** Which clips a plan puts together, in their order: “The storm” and “The dog”, one after the other, horizontal and square */
export function togetherTold(
  { clips = [] }: Brief,
  titleOf: (projectId: string) => string,
): string[] {
  const told = clips.flatMap(({ joins, lasting, aspect, compilation }) => {
    if (!joins) return []
    const titles = joins.map(({ projectId, title }) => {
      const name = (projectId && titleOf(projectId)) || title
      return name ? `“${name}”` : together.strongest
    })
    const names =
      titles.length > MOST_NAMES
        ? filled(those.many, { count: titles.length })
        : list.format(titles)
    const length = lengthTold(lasting).map((each) => `, ${each.told(1)}`)
    const kind = together.kinds[compilation ?? 'clip']
    return { kind, names, length: length.join(''), shape: aspect ? shapes[aspect] : [] }
  })
  // In another shape, the same clip is told with the first one.
  const alike = Map.groupBy(told, ({ kind, names, length }) => kind + names + length)
  return [...alike.values()].map((own) => {
    const [{ kind, names, length }] = own as [(typeof own)[0]]
    const count = own.length
    return count === 1
      ? filled(together.plan, { kind, names, length })
      : filled(together.shaped, {
          names,
          length,
          count,
          shapes: list.format(own.flatMap(({ shape }) => shape)),
        })
  })
}

/** What a plan does beside that */
export const withoutTogether = (brief: Brief): Brief => {
  const clips = brief.clips?.filter(({ joins }) => !joins)
  const joined = (brief.clips?.length ?? 0) - (clips?.length ?? 0)
  return joined > 0 ? { ...brief, clips, outputs: brief.outputs - joined } : brief
}
