import type { MarkedPassage } from '@kavrix/request-reader'

const NAME = /[\p{L}\p{N}]+(?:&[\p{L}\p{N}]+)+/gu

const endOf = ({ start, text }: MarkedPassage): number => start + text.length

/** Whoever marks words takes the sign of "AT&T" for one of its own: a name is marked as a whole. */
export const withWholeNames = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  [...whole.matchAll(NAME)].reduce((all, { index, 0: { length } }) => {
    const holders = all.filter((each) => each.start < index + length && endOf(each) > index)
    // Of "everything but AT&T", one half may seem wanted.
    const owner = holders.find(({ mark }) => mark === 'unwanted') ?? holders[0]
    if (!owner) return all
    const start = Math.min(index, owner.start)
    const text = whole.slice(start, Math.max(index + length, endOf(owner)))
    return all.flatMap((each) =>
      each === owner ? { ...each, start, text } : holders.includes(each) ? [] : each,
    )
  }, passages)
