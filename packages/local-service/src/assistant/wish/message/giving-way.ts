import type { Reading } from '../../../requests/index.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { GOING } from './planned-clips.ts'

export const EXCHANGING =
  /\b(?:swap\w*|switch\w*|exchang\w*|replac\w*|instead|rather|prefer|in (?:its|their|that) place|in place of)\b/i
/** "Something new for YouTube, the goat can go" */
export const ANY_NEW = /\bsomething (?:new|else|different|other|better|for)\b/i
/** "No new ones", "I don't want a new one" */
export const NO_NEW =
  /(?:\b(?:no|without(?: the| an?y?)?)|(?:\bnot|n['’]?t) (?:want|need|like|make)(?: \w+)?) new (?:ones?|clips?)\b/i
/** "Is there anything else?", "where's the soup?" */
const ADDING =
  /\b(?:add\w*|extra|more|also|too(?! \w)|as well|besides|in addition|anything else|where(?:['’]?s)?)\b/i
const REFUSING =
  /\b(?:others?|another|different|something|again|redo|better|only|not?|nope|wrong|meant?|wanted|asked|sorry|this time)\b|n['’]t\b/i

/** "Swap it", "bin the last one": whether words by themselves take something away */
export const saysGoing = (text: string): boolean => EXCHANGING.test(text) || GOING.test(text)

const LESS = /\bleav\w* (?:[^\s,.!?]+ ){0,4}?out\b|\b(?:only|just|fewer|less|enough)\b/i
export const saysFewer = (text: string): boolean => LESS.test(text)
/** "Leave out the last one", "just the first two": nothing comes for those that go. */
export const wantsFewer = (text: string): boolean => saysGoing(text) || saysFewer(text)

/** Whether a finished clip is to go for what comes: nobody loses one who hasn't said so. */
function isGivingWay(said: Reading): boolean {
  const isNamed = said.passages.some((each) => each.mark === 'results' && !isKept(said, each))
  if (isNamed || EXCHANGING.test(said.text)) return true
  return !ADDING.test(said.text) && REFUSING.test(said.text)
}

/** Other clips come beside those that are there, unless these are to go. */
export function besideUnlessGone(said: Reading): Reading {
  const { text, acts, passages, looks } = said
  const isNew = acts.some((act) => act === 'others' || act === 'more')
  if (isNew && NO_NEW.test(text)) {
    const left = acts.filter((act) => act !== 'others' && act !== 'more')
    return { ...said, acts: left.length > 0 ? left : ['change'] }
  }
  if (!acts.includes('others')) return said
  // "Number 3 and number 4, wide": the same, and no others
  const isOfLook = acts.includes('change') && (looks.aspect ?? looks.length) !== undefined
  const isOfSame =
    isOfLook && passages.length > 0 && passages.every(({ mark }) => mark === 'results')
  if (isOfSame && !saysGoing(text)) return { ...said, acts: acts.filter((act) => act !== 'others') }
  if (isGivingWay(said)) return said
  return { ...said, acts: acts.map((act) => (act === 'others' ? 'more' : act)) }
}
