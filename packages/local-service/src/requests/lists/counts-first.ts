import type { Present } from '@kavrix/request-reader'

import { CLIP, type CountedItem, countedItemsIn } from '../../english/counted-items.ts'
import { respelt } from '../../english/respelt.ts'
import { isSmallWord, wordsIn } from '../../english/words.ts'
import { SHAPE_WORDS } from '../words/looks.ts'
import { countedPartsIn } from './counted-parts.ts'

/** "Clips: 3, length: 30" tells how they are to be, and no subject. */
const TELLING_HOW = new RegExp(
  String.raw`^(?:(?:the|number|count|how many|amount) ?(?:of )?)*(?:${CLIP}|outputs?|results?|number|count|amount|total|lengths?|durations?|formats?|shapes?|sizes?|ratio|captions?|credits?|budget|level|style|version)$`,
  'i',
)

/** "We sold 3" names nothing. */
const isName = (words: string): boolean =>
  wordsIn(words.replace(/^(?:the|my|our) /i, '')).every((word) => !isSmallWord(word.toLowerCase()))

/** "2", "2 clips about the crust", "2 square", but not "2 loaves" */
const OF_CLIPS = new RegExp(
  String.raw`^\S+(?: (?:${CLIP}|about|on|with|where|${SHAPE_WORDS})\b.*)?$`,
  'i',
)

const isSubject = ({ name, wanted, isBare }: CountedItem): boolean =>
  !TELLING_HOW.test(name) && OF_CLIPS.test(wanted) && (!isBare || isName(name))

/** "Rye 1, oven 2" may number them, and "item 3, item 7" are called so. */
const areNames = (items: CountedItem[]): boolean =>
  items.every(({ isBare }) => isBare) &&
  (items.every(({ wanted }, at) => wanted === String(at + 1)) ||
    new Set(items.map(({ name }) => name.toLowerCase())).size < items.length)

const WANTED = new RegExp(String.raw`^(\S+)(?: ${CLIP}\b)?(.*)$`, 'i')

/** "Bread: 2 clips about the crust", "bread – 2 clips – 20 sec" */
function spelt({ name, wanted }: CountedItem): string {
  const [, count, rest = ''] = WANTED.exec(wanted)!
  const [, detail] = /^ about (.+)$/i.exec(rest) ?? []
  return detail ? `${count} about ${detail} of ${name}` : `${count} about ${name}${rest}`
}

/** "2 more: rye x1, oven x1" tells the sum beforehand. */
const SUM = /\b\S+ (?:more|others)(?: \p{L}+)?: *(?=another )/iu

/**
 * "Rye: 2, oven: 1" as "2 about rye, 1 about oven": whoever reads messages would take numbers behind
 * their subjects for those of the next ones. Beside finished clips, all of these are further ones.
 */
export function withCountsFirst(text: string, { state }: Present): string {
  const items = countedItemsIn(text).filter(({ isCountFirst }) => !isCountFirst)
  const isList =
    items.length > 1 && items.every(isSubject) && !areNames(items) && !countedPartsIn(text)
  if (!isList) return text
  const further = (item: CountedItem): string =>
    state === 'made' && item === items[0] ? `another ${spelt(item)}` : spelt(item)
  return respelt(text, items, further).replace(SUM, '')
}
