import type { Brief } from '../../../runs/brief.ts'
import { resultsForeseenIn } from '../../../runs/foresight/foreseen-results.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import { filled, REPLIES } from '../../replies.ts'

const SECOND = 1_000

/** How long finished clips are, each and together, and which is the longest. */
export function lengthsTold(titles: string[], lengthsMs: number[], all: number): string {
  // The list shows whole seconds, and whoever adds them up is to find the same.
  const lengths = lengthsMs.map((each) => Math.floor(each / SECOND) * SECOND)
  const total = lengthIn(lengths.reduce((sum, length) => sum + length, 0))
  if (lengths.length === 1)
    return filled(REPLIES.lengths[all > 1 ? 'named' : 'one'], { total, title: titles[0] })
  const each = new Intl.ListFormat('en').format(lengths.map(lengthIn))
  const [shortest, longest] = [Math.min(...lengths), Math.max(...lengths)]
  const titleOf = (length: number): string | undefined =>
    lengths.indexOf(length) === lengths.lastIndexOf(length)
      ? titles[lengths.indexOf(length)]
      : undefined
  const { many, longest: ofLongest, shortest: ofShortest } = REPLIES.lengths
  const ends = [
    [ofLongest, titleOf(longest)],
    [ofShortest, titleOf(shortest)],
  ] as const
  return [
    filled(many, { each, total }),
    ...ends.flatMap(([text, title]) => (title ? [filled(text, { title })] : [])),
  ].join(' ')
}

/** How long the clips of a plan will be, as its card tells it; nothing where nobody has looked them up */
export function plannedLengthsTold(plan: Brief): string | undefined {
  const lengths = resultsForeseenIn(plan)?.map(({ parts }) => {
    const ms = parts.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)
    return Math.floor(ms / SECOND) * SECOND
  })
  if (!lengths?.length) return undefined
  const { one, many } = REPLIES.lengths.ofPlan
  return filled(lengths.length === 1 ? one : many, {
    each: new Intl.ListFormat('en').format(lengths.map(lengthIn)),
    total: lengthIn(lengths.reduce((sum, length) => sum + length, 0)),
  })
}
