import type { Fate } from '@kavrix/request-reader'

import type { Reading } from '../../../../requests/index.ts'
import { isKept } from '../../clips-spoken-of/clips-spoken-of.ts'
import { isOnlyOfOld } from '../../finished-clips/versions-kept.ts'
import type { ClipsNamed } from './clips-named.ts'
import { type NamesSaid, namesSaidIn } from './names-said.ts'
import { type Named, type Order, orderIn, refusedIn } from './orders-named.ts'
import { isOrder } from './parts-said.ts'
import { changeBy, type FurtherVersion, type SureChange } from './sure-changes.ts'

type Changes = {
  sure: Map<string, SureChange>
  meant: Map<string, Fate | undefined>
  /** The further versions in which those are surely wanted that are only meant */
  further: Map<string, FurtherVersion>
  /** The orders that tell how long single clips are to be */
  lengths: Map<string, Reading>
}

/** All that a message orders of the clips that it names, and those that it wants to keep as they are */
export type OrdersThere = NamesSaid &
  Changes & {
    orders: Order[]
    staying: string[]
    /** The message without the orders of which all is sure; nothing where none is left */
    left?: string
    /** It may mean others, too. */
    isOfAny: boolean
  }

/** What all orders together make of each clip that one of them names */
function changesIn(named: Named[], kept: number[], ids: string[]): Changes {
  const changes: Changes = {
    sure: new Map(),
    meant: new Map(),
    further: new Map(),
    lengths: new Map(),
  }
  for (const [at, id] of ids.entries()) {
    const own = named.filter(({ place }) => place === at)
    if (own.length === 0) continue
    const change = kept.includes(at) ? undefined : changeBy(own)
    if (change) changes.sure.set(id, change)
    else changes.meant.set(id, own.find(({ fate }) => fate)?.fate)
    const length = own.findLast((each) => each.length)?.length
    if (length) changes.lengths.set(id, length)
    const [{ further }, ...others] = own as [Named, ...Named[]]
    if (further && others.length === 0 && !kept.includes(at)) changes.further.set(id, further)
  }
  return changes
}

/** "The second one shorter, the fourth one too": only the order before tells what is wanted. */
const LIKEWISE = /\b(?:too|also|as well|same)\b/i

/** What a message says beside the orders that are settled; nothing where all are */
function leftBy(
  orders: Order[],
  text: string,
  isSure: (place: number) => boolean,
): string | undefined {
  const isSettled = ({ named, isOfAny }: Order): boolean =>
    named.length > 0 && !isOfAny && named.every(({ place }) => isSure(place))
  if (orders.every(isSettled)) return undefined
  const settled = orders.filter(
    (order, at) => isSettled(order) && !LIKEWISE.test(orders[at + 1]?.text ?? ''),
  )
  return settled.reduce((left, order) => left.replace(order.text, ''), text).trim()
}

export function ordersThere(said: Reading, { ids, clips }: ClipsNamed): OrdersThere {
  const all = namesSaidIn(said, clips)
  const { parts, names, places } = all
  const orders = parts
    .filter((part) => isOrder(part) || refusedIn(part, clips).length > 0)
    // "The soup one wide, too. I still need the upright ones" is a single order.
    .filter(({ read }, _, { length }) => length === 1 || !isOnlyOfOld(read.text))
    .map((part) => orderIn(part, said, places, clips))
  const kept = names.filter((each) => isKept(said, each)).flatMap((each) => places.get(each)!)
  // "All square, but the last one wide": what is said of fewer clips counts first.
  const named = orders
    .toSorted((one, other) => one.named.length - other.named.length)
    .flatMap((order) => order.named)
  const changes = changesIn(named, kept, ids)
  return {
    ...all,
    ...changes,
    orders,
    // "Only the first two stay, and both wide": those that are kept change, too.
    staying: kept
      .map((at) => ids[at]!)
      .filter((id) => !changes.meant.has(id) && !changes.sure.has(id)),
    left: leftBy(orders, said.text, (place) => changes.sure.has(ids[place]!)),
    isOfAny: orders.some((order) => order.isOfAny),
  }
}
