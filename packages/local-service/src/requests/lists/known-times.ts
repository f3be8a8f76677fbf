import { partListsIn } from './lists.ts'
import type { PartList } from './parts.ts'

/** Whoever reads messages knows these well, whatever else times look like. */
export const KNOWN_PART = '10:00 to 12:00'
const KNOWN = [KNOWN_PART, '5:00 to 6:00', '5:00-6:00']
const KNOWN_OUT = 'leave out 5:00 to 6:00'

/** A text in which each list is a single part. All else keeps its place. */
export const inKnownTimes = (text: string, lists: PartList[]): string =>
  lists.reduce((shown, { start, end, parts }) => {
    const isOut = parts.every((part) => part.isOut)
    const known = [...(isOut ? [KNOWN_OUT] : []), ...KNOWN].find(
      ({ length }) => length <= end - start,
    )
    return known ? shown.slice(0, start) + known.padEnd(end - start) + shown.slice(end) : shown
  }, text)

export const withKnownTimes = (text: string): string => inKnownTimes(text, partListsIn(text))

/** What is called "all square meals" says nothing of shapes. */
export const withoutNames = (text: string): string =>
  inKnownTimes(
    text,
    partListsIn(text).filter(({ parts }) => parts.some(({ name }) => name)),
  )
