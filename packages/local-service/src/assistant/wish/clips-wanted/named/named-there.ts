import type { Fate } from '@kavrix/request-reader'

import { isLength, type Reading, readingOf } from '../../../../requests/index.ts'
import { REST, speaksOfAll } from '../../clips-spoken-of/clips-meant.ts'
import type { Facts } from '../../facts.ts'
import { asMeant } from '../../message/as-meant.ts'
import type { Latest, Wish } from '../../wish.ts'
import { thereIn } from '../there/stories-known.ts'
import { type ClipsNamed, clipsNamedOf } from './clips-named.ts'
import { OF_EACH } from './names-said.ts'
import { THEM } from './orders-named.ts'
import { type OrdersThere, ordersThere } from './orders-there.ts'
import { isOnlyOfNew, lengthsOfNew, type Said } from './parts-said.ts'
import { type FurtherVersion, ITS_PLACE, type SureChange } from './sure-changes.ts'
import {
  changedBeside,
  FORBIDDING,
  LEFT_ALONE,
  NEEDLESS,
  tellsWhich,
  withTakenBack,
  wronglyCut,
} from './taken-back.ts'

/**
 * The clips that are there or planned and that a message names: of some it is sure what becomes of them, and of
 * those that are `meant` a network tells it. Without these, it may mean any but those that it leaves as they are.
 */
export type NamedThere = {
  sure: Map<string, SureChange>
  meant?: Map<string, Fate | undefined>
  /** The further versions in which some of these are surely wanted */
  further?: Map<string, FurtherVersion>
  /** The orders that tell how long single clips are to be */
  lengths?: Map<string, Reading>
  /** The message without the orders of which all is sure; nothing where none is left */
  left?: string
  /** They are as they were before any plan. */
  staying: string[]
  /** Nothing else is ordered. */
  isAll?: boolean
}

const isOfBack = ({ read }: Said): boolean => read.subjects.includes('back')

/** "Put the van in its place": another clip comes for one that surely goes. */
const brings = ({ text }: Reading): boolean => ITS_PLACE.test(text)

function namedBy(all: OrdersThere, said: Reading): NamedThere | undefined {
  const { names, places, orders, sure, meant, further, lengths, staying, left, isOfAny } = all
  // "One more about the flood, 15 seconds", "two more, wide" leave all as they are that there are.
  const text = said.text.replace(OF_EACH, ' ')
  const isOfOthers = speaksOfAll(text) || [REST, THEM].some((others) => others.test(text))
  const isOfNew = (isOnlyOfNew(said) && !isOfOthers) || (lengthsOfNew(said).length > 0 && !isOfAny)
  if (names.length + sure.size === 0 && isOfNew) return { sure, meant, staying: [] }
  const isUnknown = names.some((each) => places.get(each)!.length === 0)
  if (sure.size === 0 && isUnknown) return undefined
  if (meant.size + sure.size === 0 || isOfAny)
    return staying.length + sure.size > 0 ? { sure, lengths, staying, left } : undefined
  const isAll = meant.size === 0 && !brings(said) && orders.every((order) => order.named.length > 0)
  return { sure, meant, further, lengths, staying, isAll, left }
}

/** "The ferry ones wide, too": what only changes clips that it names brings no new one, whoever else speaks of the ferry. */
const isOnlyChanging = ({ parts, orders, meant }: OrdersThere): boolean =>
  [...meant.values()].every((fate) => fate === 'changes') &&
  orders.every(({ named }) => named.length > 0) &&
  parts.every(({ besides }) => besides.every(isLength))

/** The same of a correction, which may also take back what an open plan does */
function namedToCorrect(plan: Wish, read: Reading, clips: ClipsNamed): NamedThere | undefined {
  if (tellsWhich(read)) return undefined
  const said = withTakenBack(read)
  const all = ordersThere(said, clips)
  const { parts, sure, staying, isOfAny } = all
  const isOfKept = ({ names }: Said): boolean =>
    names.length > 0 && names.every(({ mark }) => mark === 'kept')
  if (parts.some((part) => isOfBack(part) && !isOfKept(part))) return undefined
  // "The parrot stays, just shorter" changes it.
  if (staying.length > 0 && isOfAny) return undefined
  // "Leave the boots alone, just the chickens, wide" orders something else, too.
  const isNothingElse = parts.every(
    (part) => isOfKept(part) && part.besides.length === 0 && !part.read.looks.aspect,
  )
  const isLeftAlone = isNothingElse && LEFT_ALONE.test(said.text)
  const isOfNeedless =
    staying.length > 0 && (isLeftAlone || NEEDLESS.test(said.text) || FORBIDDING.test(said.text))
  if (isOfNeedless && sure.size === 0) return { sure, meant: new Map(), staying, isAll: true }
  // What it wants instead of something planned, a network tells.
  if (sure.size === 0) return undefined
  const named = namedBy(all, said)
  const back = [wronglyCut, changedBeside].flatMap((left) => left(plan, said.text, sure))
  return named && { ...named, staying: [...named.staying, ...back] }
}

/** Of a plan that is the first, too, "the first and the last" are clips, and a message is read as if they were there. */
function namedInPlan(plan: Wish, { text }: Reading, named: ClipsNamed): NamedThere | undefined {
  const { clips } = named
  if (clips.titles.length < 2) return undefined
  const said = asMeant(readingOf(text, clips.present), clips, plan.request)
  return namedToCorrect(plan, said, named)
}

/**
 * Which clips a message means, where it names each of them by what can be looked up: its place, its shape, or what
 * only that one tells. Nothing where it may mean any other one, too.
 */
export function namedThere(wish: Wish, { said }: Latest, facts: Facts): NamedThere | undefined {
  const clips = clipsNamedOf(wish, facts)
  if (!thereIn(wish)) return namedInPlan(wish, said, clips)
  if (!wish.isDone) return namedToCorrect(wish, said, clips)
  const all = ordersThere(said, clips)
  if (all.parts.some(isOfBack)) return undefined
  const named = namedBy(said.subjects.includes('delete') ? { ...all, staying: [] } : all, said)
  const isMeant = named?.meant && named.meant.size > 0
  return isMeant && isOnlyChanging(all) && !brings(said) ? { ...named, isAll: true } : named
}
