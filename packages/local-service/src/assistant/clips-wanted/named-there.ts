import type { Fate } from '@kavrix/request-reader'

import { isKept } from '../later-message/clips-spoken-of.ts'
import { presentOf } from '../later-message/present.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import { namesSaidIn } from './names-said.ts'
import { type Named, type Order, orderIn } from './orders-named.ts'
import { isOrder, lengthsOfNew } from './parts-said.ts'
import { changeBy, type SureChange } from './sure-changes.ts'

/**
 * The clips that are there and that a message names: of some it is sure what becomes of them, and of those that
 * are `meant` a network tells it. Without these, it may mean any but those that it leaves as they are.
 */
export type NamedThere = {
  sure: Map<string, SureChange>
  meant?: Map<string, Fate | undefined>
  /** The message without the orders of which all is sure; nothing where none is left */
  left?: string
  staying: string[]
  /** Nothing else is ordered. */
  isAll?: boolean
}

type Changes = Required<Pick<NamedThere, 'sure' | 'meant'>>

/** What all orders together make of each clip that one of them names */
function changesIn(named: Named[], kept: number[], ids: string[]): Changes {
  const changes: Changes = { sure: new Map(), meant: new Map() }
  for (const [at, id] of ids.entries()) {
    const own = named.filter(({ place }) => place === at)
    if (own.length === 0) continue
    const change = kept.includes(at) ? undefined : changeBy(own)
    if (change) changes.sure.set(id, change)
    else changes.meant.set(id, own.find(({ fate }) => fate)?.fate)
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

/**
 * Which clips a message means, where it names each of them by what can be looked up: its place, its shape, or what
 * only that one tells. Nothing where it may mean any other one, too.
 */
export function namedThere(there: Wish, { said }: Latest, facts: Facts): NamedThere | undefined {
  const clips = presentOf(there, facts)
  const { projectIds } = there.results!
  const { parts, names, places } = namesSaidIn(said, clips)
  if (parts.some(({ read }) => read.subjects.includes('back'))) return undefined
  const orders = parts.filter(isOrder).map((part) => orderIn(part, said, places, clips))
  const kept = names.filter((each) => isKept(said, each)).flatMap((each) => places.get(each)!)
  const named = orders.flatMap((order) => order.named)
  const { sure, meant } = changesIn(named, kept, projectIds)
  // "Only the first two stay, and both wide": those that are kept change, too.
  const staying = (said.subjects.includes('delete') ? [] : kept)
    .map((at) => projectIds[at]!)
    .filter((id) => !meant.has(id) && !sure.has(id))
  const left = leftBy(orders, said.text, (place) => sure.has(projectIds[place]!))
  const isOfAny = orders.some((order) => order.isOfAny)
  // "One more about the flood, 15 seconds" leaves all as they are that there are.
  const isOfNew = names.length === 0 && lengthsOfNew(said).length > 0
  if (isOfNew && !isOfAny) return { sure, meant, staying: [] }
  const isUnknown = names.some((each) => places.get(each)!.length === 0)
  if (sure.size === 0 && isUnknown) return undefined
  if (meant.size + sure.size === 0 || isOfAny)
    return staying.length + sure.size > 0 ? { sure, staying, left } : undefined
  const isAll = meant.size === 0 && orders.every((order) => order.named.length > 0)
  return { sure, meant, staying, isAll, left }
}
