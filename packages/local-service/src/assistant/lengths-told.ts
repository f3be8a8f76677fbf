import { lengthIn } from '../runs/spoken-length.ts'
import { filled, REPLIES } from './replies.ts'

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
