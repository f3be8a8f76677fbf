import type { MarkedPassage } from '@kavrix/request-reader'

const NAME = /[\p{L}\p{N}]+(?:&[\p{L}\p{N}]+)+/gu

const isTopic = ({ mark }: MarkedPassage): boolean => mark === 'wanted' || mark === 'unwanted'
const endOf = ({ start, text }: MarkedPassage): number => start + text.length

function withName(passages: MarkedPassage[], whole: string, from: number, to: number) {
  const holders = passages.filter((each) => each.start < to && endOf(each) > from)
  const topics = holders.filter(isTopic)
  // Of "everything but AT&T", one half may seem wanted.
  const owner = topics.find(({ mark }) => mark === 'unwanted') ?? topics[0]
  if (!owner) return passages
  const joined = topics.filter(({ mark }) => mark === owner.mark)
  const start = Math.min(from, ...joined.map((each) => each.start))
  const end = Math.max(to, ...joined.map(endOf))
  return passages.flatMap((each) => {
    if (each === owner) return { ...each, start, text: whole.slice(start, end) }
    if (!holders.includes(each)) return each
    const text = joined.includes(each) ? '' : whole.slice(each.start, from).trimEnd()
    return text ? { ...each, text } : []
  })
}

/** Whoever marks words takes the sign of "AT&T" for one of its own: a name is marked as a whole. */
export const withWholeNames = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  [...whole.matchAll(NAME)].reduce(
    (all, { index, 0: { length } }) => withName(all, whole, index, index + length),
    passages,
  )
