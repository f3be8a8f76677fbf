import type { Understanding } from '@kavrix/request-reader'

import type { Form } from '../grammar/asked-form.ts'
import { inReadWords } from '../grammar/grammar-reading.ts'
import { amountOf, WHOLE_AMOUNT } from '../words/amounts.ts'
import { type AskedLength, askedLengthOf } from '../words/asked-length.ts'

/** Below this, a length is only told: "This is about 7 minutes". */
const POSSIBLE = 0.1
const LIKELY = 0.5
const SURE = 0.7

/** "2:30, hard limit" */
const withoutClock = (text: string): string =>
  text.replace(/\b(\d{1,2}):([0-5]\d)\b/g, (_, minutes: string, seconds: string) =>
    seconds === '00' ? `${minutes} min` : `${minutes} min ${seconds}`,
  )

/** Of words that surely tell a length */
export const lengthIn = (told: string): AskedLength | undefined =>
  askedLengthOf(inReadWords(withoutClock(told)), true, true)

/** "It's seven minutes, get it down to 3", "I have to watch ten minutes? Three would do" */
const BARE = new RegExp(
  String.raw`\b(?:(?:down to|maybe|perhaps|(?:my|our|the) slot is)\s+(${WHOLE_AMOUNT})(?::00)?|(${WHOLE_AMOUNT})\s+(?:(?:would|will|should) (?:do|be (?:enough|plenty))|(?:is|are) (?:enough|plenty)))(?=\s*(?:[.,!?;]|it\b|$))`,
  'i',
)

/** "30 would do" are hardly minutes. */
const MOST_BARE = 15

/** "Clips of a minute, 3 would be enough" */
const OF_CLIPS = /\b(?:clips?|shorts?|reels?|tiktoks?|videos|films|each)\b/i

/** Where only minutes are spoken of, a number alone may be some. */
export function bareLengthIn(text: string): AskedLength | undefined {
  const [, first, second] = BARE.exec(text) ?? []
  const amount = first ?? second
  const isOfMinutes = /\bmin(?:ute)?s?\b|:00\b/i.test(text) && !/\bsec(?:ond)?s\b/i.test(text)
  const isMeant =
    amount !== undefined && isOfMinutes && !OF_CLIPS.test(text) && amountOf(amount) <= MOST_BARE
  return isMeant ? lengthIn(`up to ${amount} minutes`) : undefined
}

/** "The first minute of my 3 minute video" */
const THERE_ALREADY = /\b(?:my|our|this|his|her|their) $/i

/** How long the videos are to be, and not what else lasts how long. */
export function lengthTold(
  text: string,
  { wishes, mannerLikelihoodOf }: Understanding,
  form?: Form,
): AskedLength | undefined {
  const bare = bareLengthIn(text)
  if (bare) return bare
  const isMeant = (length: string): boolean => {
    const [number] = /\d+/.exec(length) ?? []
    const isNumber = (word: string): boolean => word === number
    return !number || !text.includes(number) || mannerLikelihoodOf(isNumber) >= POSSIBLE
  }
  const wished = wishes.filter(
    ({ manner, likelihood }) => manner === 'length' && likelihood >= LIKELY,
  )
  // "A one minute video" is no video that is there already.
  const said = wished.reduce(
    (whole, { text: length, likelihood, start }) =>
      whole.replace(length, (told) => {
        const isNew = likelihood >= SURE && !THERE_ALREADY.test(text.slice(0, start))
        return withoutClock(told) + (isNew ? ',' : '')
      }),
    text,
  )
  const isSurely = form === 'summary' || wished.length > 0
  // Clips are shorter than what is made of the whole.
  return askedLengthOf(inReadWords(said), form !== 'clips', isSurely, isMeant)
}
