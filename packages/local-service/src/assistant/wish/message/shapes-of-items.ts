import type { Aspect } from '@kavrix/service-records'

import { countNamed, shapesSaidIn } from '../../../requests/index.ts'
import { newClipsIn } from '../films-meant/films-of-new.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { withNewIn } from '../open-plan/new-in-shape.ts'
import { formOf, type Wish } from '../wish.ts'

/** "2 tips for TikTok + 1 funny story for YouTube" */
const ITEMS = /(?:,|;|:|\s\+|\s&|,? and|,? plus)\s+(?=(?:\d+|an?|one|two|three|four|five)\s)/i

type Item = { count: number; aspect?: Aspect; words: string }

const withoutShapes = (text: string): string =>
  shapesSaidIn(text)
    .reduceRight(
      (left, { start, end }) => `${left.slice(0, start).trimEnd()}${left.slice(end)}`,
      text,
    )
    .replaceAll(/\s*\(\s*\)/g, '')

function itemIn(text: string): Item & { isOfOne: boolean } {
  const [aspect, other] = new Set(shapesSaidIn(text).map((each) => each.aspect))
  const count = countNamed(/\b(?:\d+|an?|one|two|three|four|five)\b/i.exec(text)?.[0] ?? '') ?? 0
  return { count, aspect, words: withoutShapes(text), isOfOne: !other }
}

/** The shapes of new clips, each that of the item that counts it */
function shapesFor(plan: Wish, items: Item[]): (Aspect | undefined)[] {
  const left = items.flatMap((item) => Array<Item>(item.count).fill(item))
  const topics = newClipsIn(plan).map(({ told }) => tellingIn(told.topics?.[0] ?? ''))
  const taking = (isMeant: (item: Item) => boolean): Item | undefined => {
    const at = left.findIndex(isMeant)
    return at < 0 ? undefined : left.splice(at, 1)[0]
  }
  const named = topics.map((stems) =>
    taking(({ words }) => stems.some((stem) => tellingIn(words).includes(stem))),
  )
  return named.map((item) => (item ?? taking(() => true))?.aspect)
}

/**
 * A first message that counts clips of several kinds, each for a place of its own: they are planned by what they are to show,
 * and then each gets its shape.
 */
export function wishOfItemsShaped(
  earlier: Wish,
  text: string,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  const parts = earlier.goal ? [] : text.split(ITEMS).map(itemIn)
  const items = parts.filter(({ aspect }) => aspect)
  const isList = items.length > 1 && items.length >= parts.length - 1 && parts.at(-1)!.aspect
  const isOfEach = items.every(({ count, isOfOne }) => count > 0 && isOfOne)
  if (!isList || !isOfEach || new Set(items.map(({ aspect }) => aspect)).size < 2) return undefined
  if (items.some(({ words }) => tellingIn(words).length === 0)) return undefined
  const count = items.reduce((sum, item) => sum + item.count, 0)
  // Where each is a single one, its own words tell its shape.
  if (count === items.length) return undefined
  const plan = wishAfter(earlier, withoutShapes(text))
  if (plan.isDone || formOf(plan) !== 'clips' || newClipsIn(plan).length !== count) return undefined
  return withNewIn(plan, shapesFor(plan, items))
}
