import type { Present } from '@kavrix/request-reader'

import { withChosenParts, withChosenSubjects } from './chosen-parts.ts'
import { partListsIn } from './lists.ts'
import { withoutOtherNumbers } from './other-numbers.ts'
import { withOwnOrders } from './own-orders.ts'
import type { Part, PartList } from './parts.ts'
import { isOfWords } from './points.ts'
import { withRefused } from './refusals.ts'
import { LABELS } from './tables.ts'

/** It tells what to show, and nothing is cut out. */
const CUT_LIST = /\b(?:cut|edit)[ -]?list\b/i

/** A message with the lists of parts in it, some of which only their reader can tell from lengths */
type Listed = { text: string; lists: PartList[]; clear: PartList[] }

export function listedIn(message: string, present: Present): Listed {
  const known = withoutOtherNumbers(message, present)
  const isOfFilm = ({ start, end }: Part): boolean =>
    known.slice(start, end) === message.slice(start, end)
  const told = partListsIn(message)
    .map((list) => ({ ...list, parts: list.parts.filter(isOfFilm) }))
    .filter(({ parts }) => parts.length > 0)
  const { text, lists: chosen } =
    told.length > 0
      ? withChosenParts(known, told.map(withRefused))
      : { text: present.state === 'none' ? withChosenSubjects(known) : known, lists: [] }
  const lists = withOwnOrders(chosen, text, present)
    // "0:45 cut the cough" names no part.
    .filter(({ parts }) => !parts.some((part) => part.isOut && part.isOfAnyLength))
  const isInSentence = ({ start, end, parts }: PartList): boolean =>
    parts.length === 1 &&
    !isOfWords(parts[0]!) &&
    /\p{L}/u.test((text.slice(0, start) + text.slice(end)).replaceAll(LABELS, ''))
  const plain = text.replace(CUT_LIST, (name) => 'list'.padStart(name.length))
  return { text: plain, lists, clear: lists.filter((list) => !isInSentence(list)) }
}
