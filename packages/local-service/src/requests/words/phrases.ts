import { numberOf, type Word } from '../../english/grammar.ts'
import { type Ability, abilityOf } from './abilities.ts'

/** "The three best moments": words that belong to one thing. */
export type Phrase = {
  words: Word[]
  /** What of Kavrix's own things it names. */
  ability?: Ability
  /** The word that names it. */
  head: Word
  /** "Of" or "with", if such a word stands before it. */
  preposition: string
  /** How many, if that is said. */
  count?: number
  isMore: boolean
  /** A comma stands before it, or before its "just". */
  isApart?: boolean
  /** It says what the video is to be shown as: "as a Reel", "make it a Short". */
  isFormat?: boolean
}

/** What can be made of a video. */
export const FORMS = new Set<Ability | undefined>(['clip', 'moment', 'teaser', 'summary', 'edit'])

/** These may be about anything. */
export const isOpenForm = (ability: Ability | undefined): boolean =>
  ability === 'clip' || ability === 'moment' || ability === 'teaser'

/** Where upright videos are shown; each of these can also be a clip. */
const FORMAT = /^(?:shorts?|reels?|tiktoks?|story|stories)$/

const MORE = /^(?:more|another|others?|different|further|extra|additional)$/
const SEVERAL: Record<string, number> = { couple: 2, few: 3, dozen: 12 }

export const textOf = (words: Word[]): string => words.map(({ text }) => text).join(' ')

const isSeveral = ({ plain }: Word): boolean => Object.hasOwn(SEVERAL, plain)

export const isCounting = (word: Word): boolean => word.is('Value') || isSeveral(word)

export const isInPhrase = (word: Word): boolean => {
  if (MORE.test(word.plain)) return true
  if (word.is('Pronoun') && !word.is('Possessive')) return false
  return word.is('Noun', 'Determiner', 'Adjective', 'Value', 'Gerund', 'Participle')
}

/** "This video a Reel" and "the moment the oven breaks" speak of two things. */
const opensAnother = (words: Word[], at: number): boolean =>
  words[at]!.is('Determiner') &&
  !MORE.test(words[at]!.plain) &&
  !/^(?:half|all|both)$/.test(words[at - 1]!.plain)

/** From its first word on, up to the next comma. */
export function phraseWordsAt(words: Word[], start: number): Word[] {
  const isPast = (word: Word, index: number): boolean =>
    !isInPhrase(word) ||
    // "This time nothing about the dog"
    (index > 0 && /^(?:nothing|none)$/.test(word.plain)) ||
    // "Three clips one about bread"
    (word.is('Cardinal') && words[start + index - 1]?.is('Plural') === true && index > 0) ||
    (index > 0 && (word.mark !== '' || opensAnother(words, start + index)))
  const length = words.slice(start).findIndex(isPast)
  return words.slice(start, length < 0 ? words.length : start + length)
}

function countIn(words: Word[]): number | undefined {
  const [first] = words
  if (words.length === 1 && first!.plain === 'another') return 1
  const several = words.find(isSeveral)
  if (several) return SEVERAL[several.plain]! / (first!.plain === 'half' ? 2 : 1)
  // "4.20" is a price.
  const numbers = words.filter(
    (word) => word.is('Cardinal') && !word.is('Unit') && !/\d\.\d/.test(word.plain),
  )
  // "The short one" counts nothing.
  const isReference = first!.is('Determiner', 'Possessive') && !MORE.test(first!.plain)
  if (numbers.length === 0 || (isReference && numbers.at(-1)!.plain === 'one')) return undefined
  // "Open since 1998 4 clips"
  const said = numbers.some(({ plain }) => /^\d/.test(plain)) ? numbers.slice(-1) : numbers
  // "3-4 clips" are 4.
  return numberOf(textOf(said).replace(/^\d+[-–](?=\d)/, ''))
}

const isReelOfBest = (words: Word[]): boolean =>
  /\b(?:highlights?|best[- ]of|sizzle) (?:reel|video|film|compilation)$/i.test(textOf(words))

export function phraseOf(words: Word[], preposition: string): Phrase {
  // "A TikTok" is a clip, and "the best TikTok style" is none.
  const isPost = words.length > 1 && words.at(-1)!.plain === 'tiktok'
  const formAt = isPost
    ? words.length - 1
    : words.findLastIndex(({ plain }) => FORMS.has(abilityOf(plain)))
  const studio = words.find(({ plain }) => /^(?:studio|extra)$/.test(abilityOf(plain) ?? ''))
  const noun = studio ?? words.findLast((word) => word.is('Noun')) ?? words.at(-1)!
  const head = words[formAt] ?? noun
  return {
    words,
    head,
    ability: isPost ? 'clip' : isReelOfBest(words) ? 'summary' : abilityOf(head.plain),
    preposition,
    // "Clip 3" is one that there is.
    count: countIn(formAt < 0 ? words : words.slice(0, formAt + 1)),
    // "The more surprising ones" are not more of them, and "the other" is one of two.
    isMore: words.some(
      ({ plain }, at) =>
        MORE.test(plain) &&
        !words[at + 1]?.is('Adjective', 'Gerund') &&
        !(plain === 'other' && words[at - 1]?.plain === 'the'),
    ),
  }
}

/** Whether a phrase tells only where something is to be shown; "as Reels" counts no clips. */
export function isFormat({ head, preposition, count = 1 }: Phrase, lead?: Word): boolean {
  if (!FORMAT.test(head.plain) || count > 1) return false
  if (preposition === 'as' || preposition === 'for') return true
  const isVideo = lead?.is('Noun') === true && abilityOf(lead.plain) === 'video'
  const isComplement = isVideo || /^(?:it|this|that)$/.test(lead?.plain ?? '')
  return !head.plain.endsWith('s') && (isComplement || /^(?:into|to|in|like)$/.test(preposition))
}

/** "Two more", "the first ones": it names nothing. */
export const isBareNumber = ({ words }: Phrase): boolean =>
  words.every(
    (word) =>
      abilityOf(word.plain) !== 'time' &&
      (word.is('Determiner', 'Adjective') || isCounting(word) || MORE.test(word.plain)),
  )
