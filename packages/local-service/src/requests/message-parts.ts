import { ordersIn, type Present } from '@kavrix/request-reader'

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

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  const isOfClips = present.form === 'clips' || present.form === 'teaser'
  if (present.state !== 'made' || !isOfClips) return [text]
  const [all] = ALL_SHAPES.exec(text) ?? []
  return all
    ? [text.replace(all, 'square'), 'wide', 'upright']
    : withPlaces(ordersIn(text, present))
}
