import type { Word } from '../../english/grammar.ts'
import { stemOf } from '../../english/words.ts'
import { type Ability, abilityOf, orderOf } from './abilities.ts'
import { phraseWordsAt } from './phrases.ts'

/** What a request wants to hear of. */
export type AskedTopic = {
  /** As the plan names it: "the price of breakfast". */
  phrase: string
  stems: string[]
  /** They count only beside one of the stems: "broken", of the broken oven. */
  details?: string[]
}

/** One that somebody wants to see. */
export type WantedTopic = AskedTopic & {
  /** In so many clips */
  count?: number
  /** "One of them about the dog" */
  isOfSome?: boolean
}

const AS_SAID_BACK = new Map(
  Object.entries({
    my: 'your',
    our: 'your',
    me: 'you',
    i: 'you',
    we: 'you',
    us: 'you',
  }),
)
/** What people do in a video, whatever it is about. */
const SPEAKING =
  /^(?:talk|speak|say|tell|mention|discuss|explain|describe|answer|ask|cover|show|go)$/
/** "For my students" says who is to watch, and "with captions" what to add. */
const PAST_TOPIC =
  /^(?:for|without|except|but|so|as|instead|none|nothing|never|rather|each|per|not|no|please|pls|thanks?|thx|lol|haha|lmao)$/

const LOOKS = new Set<Ability | undefined>([
  'look',
  'caption',
  'extra',
  'studio',
  'platform',
  'video',
])

export const isSpeaking = ({ root }: Word): boolean => SPEAKING.test(root)

export const isAboutIt = ({ plain }: Word): boolean =>
  /^(?:about|regarding|concerning)$/.test(plain)

/** "About it", "the other about it", "a clip with it" */
function opensTopic(words: Word[], at: number): boolean {
  const length = words
    .slice(at)
    .findIndex((word) => isAboutIt(word) || /^(?:clip|video)$/.test(abilityOf(word.plain) ?? ''))
  const before = words.slice(at, at + Math.max(0, length))
  return (
    length >= 0 && before.every((word) => word.is('Determiner', 'Adjective', 'Value', 'Adverb'))
  )
}

/** "With our logo", "on Instagram" */
function isOfLook(words: Word[]): boolean {
  const named = words.filter((word) => word.is('Noun') && !word.is('Possessive'))
  return named.length > 0 && named.every(({ plain }) => LOOKS.has(abilityOf(plain)))
}

const isNumber = (word: Word | undefined): boolean => word?.is('Cardinal') ?? false

/** "And the bit where I talk about warm-ups", "and one about the school", "but not …" */
function opensOther(words: Word[], at: number): boolean {
  const [following, second] = words.slice(at, at + 2) as [Word, Word?]
  const named = phraseWordsAt(words, at)
  const isPart = /^(?:clip|moment)$/.test(abilityOf(named.at(-1)?.plain ?? '') ?? '')
  return (
    (words[at - 1]?.is('Conjunction') && isPart && named[0]!.is('Determiner', 'Value')) ||
    opensTopic(words, at) ||
    // "The story with the boat and the one with the dog"
    /^the one (?:with|where|when)$/.test(
      words
        .slice(at, at + 3)
        .map(({ plain }) => plain)
        .join(' '),
    ) ||
    (isNumber(following) && !second?.is('Noun')) ||
    PAST_TOPIC.test(following.plain) ||
    following.is('Negative') ||
    abilityOf(following.plain) !== undefined
  )
}

/** What only stands near a topic: "by Friday", "in it", "that we can use", "with our logo" */
function isNearTopic(words: Word[], at: number): boolean {
  const [word, next] = words.slice(at, at + 2) as [Word, Word?]
  return (
    (word.plain === 'by' && next?.is('Date') === true) ||
    (word.is('Preposition') && /^(?:it|them|there|here)$/.test(next?.plain ?? '')) ||
    (/^(?:that|which)$/.test(word.plain) && /^(?:i|we|you)$/.test(next?.plain ?? '')) ||
    (/^(?:with|in|as|on)$/.test(word.plain) && isOfLook(phraseWordsAt(words, at + 1))) ||
    (word.mark !== '' && isOfLook(phraseWordsAt(words, at)))
  )
}

/** Whether the topic that is being told has come to its end before this word. */
function endsTopic(words: Word[], at: number): boolean {
  const [word, next] = words.slice(at, at + 2) as [Word, Word?]
  const before = words[at - 1]!
  // "The 2 for 1 offer"
  if (word.plain === 'for' && before.is('Value') && next?.is('Value')) return false
  if (PAST_TOPIC.test(word.plain) || isAboutIt(word) || isNearTopic(words, at)) return true
  // "…, only 4, please"
  if (word.mark !== '' && isNumber(word.is('Adverb') ? next : word)) return true
  if (word.mark !== '' && word.is('Preposition')) return true
  // "1 with the dog 1 with the goat"
  const isCounting = isNumber(word) && /^(?:about|with|on)$/.test(next?.plain ?? '')
  if (isCounting && before.is('Noun')) return true
  const isLink = word.is('Conjunction', 'Preposition')
  const following = isLink ? at + 1 : at
  return (isLink || word.mark !== '') && following < words.length && opensOther(words, following)
}

/** The place behind the last word of a topic. */
export function topicEndOf(words: Word[], start: number): number {
  let end = start + 1
  while (end < words.length && !endsTopic(words, end)) end++
  return end
}

/** Words that hold others together tell nothing themselves. */
const isTelling = (word: Word): boolean =>
  !/^(?:less|fewer)$/.test(word.plain) &&
  !word.is('Pronoun', 'Determiner', 'Preposition', 'Conjunction', 'QuestionWord', 'Adverb') &&
  !word.is('Auxiliary', 'Copula', 'Modal', 'Negative', 'Expression', 'Particle') &&
  !(word.is('Possessive') && !/'s?$/.test(word.plain)) &&
  !(word.is('Verb') && (SPEAKING.test(word.root) || orderOf(word.root) !== undefined))

/** "The short one" names nothing. */
const isNaming = (word: Word): boolean =>
  isTelling(word) &&
  !word.is('Adjective') &&
  !(word.is('Value') && !/^(?:\d+\D|(?:1[89]|20)\d\d$)/.test(word.plain))

/** "Politics" at the start of a sentence is no name. */
const isCapitalised = (word: Word): boolean =>
  word.is('Determiner') || (/^\p{Lu}\p{Ll}+$/u.test(word.text) && !word.is('ProperNoun'))

/** "My dog" is "your dog" to whoever hears it. */
export const saidBackOf = (words: Word[]): string =>
  words
    .map((word) => AS_SAID_BACK.get(word.plain) ?? (isCapitalised(word) ? word.plain : word.text))
    .join(' ')

/** "The dog should be in it" is about the dog. */
function withoutDemand(words: Word[]): Word[] {
  const end = words.findIndex(
    (word, at) =>
      at > 0 && word.is('Modal') && words.slice(at + 1).every(({ plain }) => plain === 'be'),
  )
  return end > 0 ? words.slice(0, end) : words
}

/** Behind "about" any word may be a topic: "nothing about covid". */
export function topicOf(all: Word[], isAbout = false): AskedTopic | undefined {
  const words = withoutDemand(all)
  const isSaid = (word: Word): boolean =>
    word.plain === 'how' || !word.is('Adverb', 'Conjunction', 'Expression')
  const said = words.slice(words.findIndex(isSaid), words.findLastIndex(isSaid) + 1)
  // "Each with a different topic" names none.
  if (/^(?:topic|subject|theme)s?$/.test(said.at(-1)?.plain ?? '')) return undefined
  // "Give me the rest as one video"
  if (/^the rest$/i.test(said.map(({ text }) => text).join(' '))) return undefined
  const naming = said.filter(isNaming)
  if (naming.length === 0 && isAbout)
    naming.push(...said.filter((word) => isTelling(word) && !word.is('Value')))
  // "When he was 18"
  if (naming.length === 0 && isAbout && said[0]?.plain === 'when')
    naming.push(...said.filter((word) => word.is('Value')))
  if (naming.length === 0) return undefined
  const stemsOf = (words: Word[]): string[] => [...new Set(words.map(({ plain }) => stemOf(plain)))]
  const details = stemsOf(said.filter((word) => isTelling(word) && !naming.includes(word)))
  return {
    phrase: saidBackOf(said),
    stems: stemsOf(naming),
    ...(details.length > 0 && { details }),
  }
}

/** "The price, the oven, and the school" are three topics. */
export function topicsIn(words: Word[]): AskedTopic[] {
  const parts: Word[][] = []
  // In a list, "Maria and the coffee" is one.
  const isBulleted = words.some(({ mark }, at) => at > 0 && mark.includes('•'))
  for (const [at, word] of words.entries()) {
    const isSeam = isBulleted
      ? word.mark.includes('•')
      : (at > 0 && word.mark.includes(',')) || /^(?:and|or)$/.test(word.plain)
    if (isSeam || at === 0) parts.push([word])
    else parts.at(-1)!.push(word)
  }
  return parts.flatMap((part) => topicOf(part, true) ?? [])
}
