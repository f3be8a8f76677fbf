import type { MarkedPassage } from '@kavrix/request-reader'

import { isLength } from './marked/lengths.ts'
import { sharesIn } from './marked/shares.ts'
import type { Reading } from './reading.ts'

const isSome = ({ mark }: MarkedPassage): boolean => mark === 'some'

/** "One of them square", "two of these a minute long": it is said of some clips, whichever they are. */
export function isLookOfSome({ looks, passages }: Reading): boolean {
  const isOfLook = looks.aspect ?? looks.length ?? passages.find(isLength)
  const some = passages.filter(isSome).length - sharesIn(passages).length
  // "5 upright ones and 1 wide one" are six.
  return isOfLook !== undefined && some > 0 && !looks.isOfSeveralShapes
}

/** All clips of a plan get the same look: what is said of some changes none. */
export function withoutLookOfSome(reading: Reading): Reading {
  if (!isLookOfSome(reading)) return reading
  const { looks, passages } = reading
  return {
    ...reading,
    looks: { ...looks, aspect: undefined, length: undefined },
    passages: passages.filter((each) => !isSome(each) && !isLength(each)),
    hasLookOfSome: true,
    inDoubt: undefined,
  }
}
