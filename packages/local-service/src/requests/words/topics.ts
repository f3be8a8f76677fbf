import type { Word } from '../../english/grammar.ts'
import { stemOf, tellingStemsIn } from '../../english/words.ts'

/** What a request wants to hear of. */
export type AskedTopic = {
  /** As the plan names it: "the price of breakfast". */
  phrase: string
  stems: string[]
  /** They count only beside one of the stems: "broken", of the broken oven. */
  details?: string[]
}

/**
 * Whether a topic is all that the other says, or a part of it: "the surgery", of "knee surgery". The
 * red car is not the blue one.
 */
export function isWithin(topic: AskedTopic, whole: AskedTopic): boolean {
  const [own = [], others = []] = [topic.details, whole.details]
  const isApart = own.length > 0 && others.length > 0 && !own.some((each) => others.includes(each))
  return !isApart && topic.stems.every((stem) => whole.stems.includes(stem))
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

/** Words that hold others together tell nothing themselves. */
const isTelling = (word: Word): boolean =>
  !word.is('Pronoun', 'Determiner', 'Preposition', 'Conjunction', 'QuestionWord', 'Adverb') &&
  !word.is('Auxiliary', 'Copula', 'Modal', 'Negative', 'Expression', 'Particle') &&
  !(word.is('Possessive') && !/'s?$/.test(word.plain)) &&
  !(word.is('Verb') && SPEAKING.test(word.root))

/** "The short one" names nothing. */
const isNaming = (word: Word): boolean =>
  isTelling(word) &&
  !word.is('Adjective') &&
  !(word.is('Value') && !/^(?:\d+\D|(?:1[89]|20)\d\d$)/.test(word.plain))

/** "My dog" is "your dog" to whoever hears it. */
const saidBackOf = (words: Word[]): string =>
  words
    .map((word) => AS_SAID_BACK.get(word.plain) ?? (word.is('Determiner') ? word.plain : word.text))
    .join(' ')

const isSaid = ({ plain }: Word): boolean => /[\p{L}\p{N}]/u.test(plain)

/** Nobody says the sign of "AC/DC" and "T-shirt". */
const spokenStemsOf = ({ plain }: Word): string[] =>
  /[&/-]/.test(plain) ? tellingStemsIn(plain) : [stemOf(plain)]

/** Behind "about" any word may be a topic: "nothing about covid". */
export function topicOf(words: Word[]): AskedTopic | undefined {
  const said = words.slice(words.findIndex(isSaid), words.findLastIndex(isSaid) + 1)
  const naming = said.filter(isNaming)
  if (naming.length === 0)
    naming.push(...said.filter((word) => isTelling(word) && !word.is('Value')))
  if (naming.length === 0) return undefined
  const stemsOf = (words: Word[]): string[] => [...new Set(words.flatMap(spokenStemsOf))]
  const details = stemsOf(said.filter((word) => isTelling(word) && !naming.includes(word)))
  return {
    phrase: saidBackOf(said),
    stems: stemsOf(naming),
    ...(details.length > 0 && { details }),
  }
}
