import { abilityOf, orderOf } from '../words/abilities.ts'
import { textOf } from '../words/phrases.ts'
import { type AskedTopic, topicOf } from '../words/topics.ts'
import { readClause } from './clause-reading.ts'
import { type ClauseReading, nothingIn } from './clause-record.ts'
import type { Clause } from './clauses.ts'
import type { Counted } from './counting.ts'

/** "… should stay out", "… doesn't belong in there", "… is private" */
const STAYING_OUT = new RegExp(
  [
    String.raw`^(?:\S+ (?:to )?(?:please |just |better )?)?(?:stays?|goes|go|remains?|is|are|be|be left|be kept|be cut|be taken)(?: left| kept| cut| taken)? (?:out|away|off|gone)\b`,
    String.raw`^(?:can|could|should|must|has to|have to|needs to) go\b(?! (?:in|into|to|on|first|last))`,
    String.raw`^(?:has|have) no place\b`,
    String.raw`^(?:is|are)(?:n't| not) (?:for|(?:our|my) thing|what (?:i|we) want)\b`,
    String.raw`^(?:is|are|does|do|should|must|can|may|will)(?:n't| not| never)(?: \S+){0,2} (?:belong|fit|appear|feature|come up|get in|go in|be in|be part|be a topic|be mentioned|be shown|be included|be there)\b`,
    String.raw`^(?:is|are) (?:private|confidential|taboo|off limits|a no-go)\b`,
  ].join('|'),
)

/** What a sentence wants to stay out: "the politics should stay out". */
function keptOutIn({ words }: Clause): AskedTopic | undefined {
  const verb = words.findIndex((word) => word.is('Verb') && !word.is('Gerund'))
  const isOfClips = words
    .slice(0, Math.max(0, verb))
    .some(({ plain }) => /^(?:clip|video)$/.test(abilityOf(plain) ?? ''))
  const isSaid = verb > 0 && !isOfClips && STAYING_OUT.test(textOf(words.slice(verb)).toLowerCase())
  return isSaid ? topicOf(words.slice(0, verb)) : undefined
}

const UNWANTED =
  /\b(?:don't|do not|never) want (?:to (?:see|hear|show) )?(?:it|that|this|him|her|them)\b/i

/** "Take it out", "cut that", "I don't want to see him" */
function isDroppingIt({ words }: Clause): boolean {
  if (UNWANTED.test(textOf(words))) return true
  const verb = words.findIndex((word) => word.is('Verb') && !word.is('Modal'))
  const [order, object, ...rest] = words.slice(Math.max(0, verb))
  if (!order || !/^(?:it|that|this|them|those|these)$/.test(object?.plain ?? '')) return false
  const isOut = /^(?:out|away|off)$/.test(rest[0]?.plain ?? '')
  const isInto = /^(?:into|in|to|as|down)$/.test(rest[0]?.plain ?? '')
  return orderOf(order.root) === 'leaveOut' || isOut || (order.root === 'cut' && !isInto)
}

/** "Can I have that on its own?" */
const APART = /\b(?:it|that)(?: \S+){0,4}? (?:as an? \S+|on its own|by itself|separately)\b/i

/** "Make that a TikTok", but not "make that a bit shorter" */
const MADE_OF_THAT =
  /\b(?:make|turn) (?:that|this) (?:into )?an? (?:\S+ )?(?:clip|short|reel|tiktok|video|story)$/i

/** "Can I have that as a clip?" */
const isClippingIt = ({ words }: Clause): boolean =>
  APART.test(textOf(words)) ||
  MADE_OF_THAT.test(textOf(words)) ||
  /^(?:please )?clip (?:it|that)\b/i.test(textOf(words)) ||
  words.some(({ plain }, at) => {
    const next = words.slice(at + 1, at + 4)
    const isMade = /^(?:as|into|a)$/.test(next[0]?.plain ?? '')
    return (
      /^(?:it|that)$/.test(plain) && isMade && next.some((word) => abilityOf(word.plain) === 'clip')
    )
  })

/** "We already have clips about the goats" */
const isThereAlready = ({ mood, words }: Clause): boolean =>
  mood === 'telling' && words.some(({ plain }) => plain === 'already')

/** What somebody speaks of, and then wants gone: "I hate the part about politics, take it out". */
export function exclusionAt(clauses: Clause[], at: number): ClauseReading | undefined {
  const [clause, next] = clauses.slice(at, at + 2) as [Clause, Clause?]
  const topic = keptOutIn(clause)
  if (topic) return { ...nothingIn(false), without: [topic] }
  if (isThereAlready(clause)) {
    const { about, named } = readClause(clause)
    // "We already posted the one with the dog", but not "we already have a designer"
    const isShown = clause.words.some(({ root }) => /^(?:post|share|publish|upload)$/.test(root))
    return { ...nothingIn(false), without: about.length === 0 && isShown ? named : about }
  }
  if (!next) return undefined
  const { about, named, without, forms } = readClause(clause)
  const isThere = clause.words[0]!.plain.startsWith('there')
  if (clause.mood !== 'telling' && !isThere && forms.length > 0) return undefined
  // "Cut out the bit about the wasps and make that a TikTok" wants the wasps.
  const clipped = about.length > 0 ? about : without
  if (isClippingIt(next) && clipped.length > 0) {
    const one: Counted = {
      count: 1,
      at: clause.words[0]!,
      form: 'clip',
      isOwn: false,
      isMore: false,
    }
    return { ...nothingIn(false), about: clipped, forms: ['clip'], counts: [one] }
  }
  if (!isDroppingIt(next)) return undefined
  return {
    ...nothingIn(false),
    without: [about, named, without].find(({ length }) => length > 0) ?? [],
  }
}
