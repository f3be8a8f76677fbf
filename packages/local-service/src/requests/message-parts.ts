import type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

import { ordersWithFilms } from './films-alike.ts'
import { clipsOrdered } from './ordered-clips.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'

const ALL_SHAPES =
  /\b(?:all|every|each)(?: of the)?(?: possible| available)?(?: three| 3)? (?:shape|format|size|aspect ratio)s?\b/i

/** What comes in the place of a clip, and the clip, are told by one order. */
const IN_PLACE = /^\W*(?:instead of|in place of)\b/i

const withPlaces = (orders: string[]): string[] =>
  orders.reduce<string[]>(
    (all, order) =>
      IN_PLACE.test(order) && all.length > 0
        ? [...all.slice(0, -1), all.at(-1)! + order]
        : [...all, order],
    [],
  )

const AND = /(?:^|(?<=\W))(?:and|then|plus)?\W*$/i
const NEW = new Set<Act>(['more', 'others'])

/** "Do the first one, and the last one, in square": who only names a clip orders with what comes next. */
function isOnlyNaming(names: MarkedPassage[], part: Reading, ofAll: Act[]): boolean {
  const { looks, subjects, acts } = part
  const { aspect, length, level } = looks
  return (
    names.length > 0 &&
    names.every(({ mark }) => mark === 'results') &&
    [aspect, length, level, ...subjects].every((each) => each === undefined) &&
    acts.every((act) => act === 'change' || (NEW.has(act) && !ofAll.includes(act)))
  )
}

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  const isOfClips = present.form === 'clips' || present.form === 'teaser'
  if (present.state !== 'made' || !isOfClips) return [text]
  const [all] = ALL_SHAPES.exec(text) ?? []
  if (all) return [text.replace(all, 'square'), 'wide', 'upright']
  const reading = readingOf(text, present)
  const { acts, passages, looks } = reading
  // "Two more, one about the app and one about the dog" are two, and not two and one.
  const isOfNew = !looks.aspect && passages.every(({ mark }) => !/results|kept/.test(mark))
  if (isOfNew && clipsOrdered(reading).isCounted) return [text]
  const orders: string[] = []
  let [open, start] = ['', 0]
  for (const part of withPlaces(ordersWithFilms(text, present))) {
    const end = start + part.length
    const names = passages.filter((each) => each.start >= start && each.start < end)
    open += part
    start = end
    // "3 more. Not the storm": what only says what stays out is no order by itself.
    if (orders.length > 0 && names.length > 0 && names.every(({ mark }) => mark === 'unwanted')) {
      orders.push(orders.pop()! + open)
      open = ''
      continue
    }
    if (
      !part.replace(AND, '').trim() ||
      isOnlyNaming(names, readingOf(open.replace(AND, ''), present), acts)
    )
      continue
    orders.push(open)
    open = ''
  }
  if (orders.length === 0) return [text]
  return open.replace(AND, '').trim() ? [...orders, open] : orders
}
