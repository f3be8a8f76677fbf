import { tellingStemsIn } from '../../english/words.ts'
import { OF_PLANS } from './steps-said.ts'

const CHOOSING = new Set(
  tellingStemsIn(`choose pick select click tick decide myself own hand manually clips videos stories
    moments list where guess understand listen i'll i'm don't`),
)
const CHOOSE = String.raw`(?:choose|pick|select|click|tick|decide)\b`
const BY_HAND = new RegExp(
  [
    String.raw`\b${CHOOSE}.*\b(?:myself|by hand|manually|on my own)\b`,
    String.raw`\b(?:let me|i['’]ll|i will|(?:can|could|may) i|i(?:['’]d| would) (?:like|prefer|love) to|i['’]d rather|i want to)(?: just| rather)? ${CHOOSE}`,
  ].join('|'),
  'i',
)
/** "You choose" leaves it to the assistant, and "they pick it up by hand" tells of a film. */
const BY_OTHERS = /\b(?:you|he|she|they|who|not|never|cannot)\b|n['’]t\b/i
const CLAUSES = /(?<=[.!?:;,–\n])\s+/

/** "That's wrong, let me choose myself": whether somebody wants to choose, and says nothing of what */
export const wantsToChoose = (text: string): boolean =>
  tellingStemsIn(text).every((stem) => OF_PLANS.has(stem) || CHOOSING.has(stem)) &&
  text.split(CLAUSES).some((clause) => BY_HAND.test(clause) && !BY_OTHERS.test(clause))
