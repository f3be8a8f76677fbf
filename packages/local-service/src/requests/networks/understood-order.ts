import type { Passage, Understanding } from '@kavrix/request-reader'

import { numberOf } from '../../english/grammar.ts'
import type { Form } from '../grammar/asked-form.ts'
import type { GrammarReading } from '../grammar/grammar-reading.ts'
import { amountOf, WHOLE_AMOUNT } from '../words/amounts.ts'

/** Below this, what the grammar has read counts, or else the assistant asks. */
const SURE = 0.8
/** What is to be made is told apart more easily. */
const SURE_FORM = 0.6
/** From here on it knows better than the grammar. */
const CERTAIN = 0.9
const LIKELY = 0.5
/** "Two clips, one of them short": parts of the number are less likely one. */
const FIRM = 0.7
/** "The bit where he falls" is one clip. */
const SINGLE = 0.4
const SINGLE_TOPIC = 0.2
/** "Short quotes" are no one clip, whatever the grammar has read. */
const HARDLY_SINGLE = 0.05
const UNFOUNDED = 0.3
/** "Her 58 years" are no list. */
const MOST_THINGS = 12

const AMOUNTS: [RegExp, number][] = [
  [/\bhalf a dozen\b/i, 6],
  [/\bdozen\b/i, 12],
  [/\b(?:couple|pair|both)\b/i, 2],
  [/\b(?:few|trio)\b/i, 3],
]

/** "3", "a couple", "another" */
const amountIn = (text: string): number =>
  AMOUNTS.find(([words]) => words.test(text))?.[1] ?? numberOf(text) ?? 1

/** "A clip for every section", "one each", "as separate files", but not "every day people ask" */
const OF_EACH =
  /\b(?:(?:one|1|a|an) (?:\w+ )?(?:a|per|each|every) (?:day|week|month)|per|(?:for|about|of|on|from|out of) (?:each|every)|(?:clip|short|reel|video|film|one|1|them|these|those) each|each (?:as|on|in|with|story|topic)|every (?:question|topic|story|section|chapter|one)|separate(?:ly)?|individual(?:ly)?|one by one|on (?:its|their) own)\b/i
/** Who names one thing and none of these wants one clip. */
const SEVERAL =
  /\b(?:clips|shorts|reels|videos|vids|films|tiktoks|posts|moments|highlights|parts|bits|stories|quotes|snippets|scenes|pieces|ones|some|few|several|all|any\w*|every\w*|each|whatever)\b/i

type Counted = { amount: number; likelihood: number; start: number }

const sumOf = (counts: Counted[]): number => counts.reduce((sum, { amount }) => sum + amount, 0)

/** "Four, two about bread and two about people" are four, and "two versions: a short one …" two. */
function totalIn(text: string, counts: Counted[]): number | undefined {
  const [first, second] = counts
  const isListed = second && /^[^.!?;]*:/.test(text.slice(first!.start, second.start))
  if (isListed && first!.amount > 1) return first!.amount
  const most = Math.max(...counts.map(({ amount }) => amount))
  return counts.length > 2 && most * 2 === sumOf(counts) ? most : undefined
}

/** "The piece with the toilet and the wasps" is one. */
function isOfOneThing(text: string, passages: Passage[]): boolean {
  const [first, second, ...others] = passages.filter(({ part }) => part === 'wanted')
  if (!first || others.length > 0 || SEVERAL.test(text)) return false
  const between = second && text.slice(first.start + first.text.length, second.start)
  return between === undefined || /^\s*(?:and|&)\s+(?:the |his |her |my )?$/i.test(between)
}

/** Whoever names two things without any of these may want one clip of both. */
const APART = /\b(?:clips|shorts|reels|videos|each|ones?|both|separate\w*|own)\b/i

/** Who speaks of "some clips" wants no single one. */
const PLURAL = /\b(?:clips|shorts|reels|videos|vids|films|tiktoks|posts)\b/i

/** "Could you make a video with only the part about him?", "in one go" */
const ONE_VIDEO =
  /\b(?:an?|one|1|single) (?:(?:single|short|shorter|little|small|nice|quick|lovely|good|separate) )*(?:video|film|movie|clip|reel|short|teaser)\b|\bin one go\b/i

/** Where nobody says a number. */
function countMeant(
  text: string,
  { passages, form, likelihoodOf, singleLikelihood }: Understanding,
  byGrammar: number | undefined,
  about: number,
): number | undefined {
  // "The story with the euros and the one with the votes"
  const isOfSeveral = byGrammar !== undefined && byGrammar === about && about > 1
  const usual = about > 0 ? SINGLE_TOPIC : SINGLE
  const least = isOfSeveral ? CERTAIN : PLURAL.test(text) ? SURE : usual
  if (form === 'clips' && singleLikelihood >= least) return 1
  const isOfOne = ONE_VIDEO.test(text) && !PLURAL.test(text) && !OF_EACH.test(text)
  if (form === 'clips' && isOfOne) return 1
  // "The couple from Berlin" are no two clips.
  const isOfClips = form === 'clips' || (form === 'summary' && about > 1)
  const isUnfounded =
    isOfClips &&
    likelihoodOf('count', () => true) < UNFOUNDED &&
    (about !== byGrammar || !APART.test(text))
  const isKnown =
    (byGrammar === 1 && (form !== 'clips' || singleLikelihood >= HARDLY_SINGLE)) ||
    (byGrammar !== undefined && !isUnfounded && (about <= byGrammar || form !== 'clips'))
  return isKnown ? byGrammar : form === 'clips' && isOfOneThing(text, passages) ? 1 : undefined
}

/** A teaser or a summary beside clips is none of them. */
export const OTHER_KINDS: [Form, RegExp][] = [
  ['teaser', /\b(?:an?|one|1) (?:\S+ ){0,4}(?:teaser|trailer)\b/i],
  ['summary', /\b(?:an?|one|1) (?:\S+ ){0,4}(?:summary|recap)\b/i],
]

function withoutOtherKinds(text: string, counts: Counted[]): Counted[] {
  const others = OTHER_KINDS.flatMap(([, words]) => words.exec(text)?.index ?? [])
  const own = counts.filter(({ start }) => !others.some((at) => start >= at && start < at + 3))
  return sumOf(own) > 1 ? own : counts
}

/** "Just those two, together in one video", "One piece, I don't mind how long" */
const TOGETHER =
  /\b(?:together|both|all) in (?:one|a single) (?:video|film|clip|reel|short)\b|\b(?:pull|put) together everything\b|[.!?;] ?one (?:piece|video|film)[,.!]/i
/** "The funny bits in a row" */
const IN_A_ROW = /\b(?:bits|parts|moments|stories|ones) in a row\b/i

/** "One for each of the five things", "one clip a week, five weeks in a row" */
const SERIES = new RegExp(
  String.raw`\b(?:each|every one|all) of (?:the |these |those |her |his |their )?(${WHOLE_AMOUNT})\b|\b(?:one|a) (?:\w+ )?(?:a|per|each|every) (?:day|week|month)\b[^.!?]*\b(${WHOLE_AMOUNT}) (?:days|weeks|months)(?: in a row| long|\s*(?:[.,;!?]|$))`,
  'i',
)

/** "The five things she learned" */
const THINGS = new RegExp(
  String.raw`\b(?:the|these|those|her|his|their|my|our) (${WHOLE_AMOUNT}) \p{L}+s\b`,
  'iu',
)

const thingsIn = (text: string): number | undefined => {
  const [, amount] = THINGS.exec(text) ?? []
  return amount === undefined || amountOf(amount) > MOST_THINGS ? undefined : amountOf(amount)
}

/** "One short a day, Monday to Friday" */
const WORKING_WEEK =
  /\b(?:one|a|1) (?:\w+ )?(?:a|per|each|every) (?:day|weekday)\b[^.!?]*\bmon(?:day)?\s*(?:to|till|until|through|-|–)\s*fri(?:day)?\b/i

function seriesIn(text: string): number | undefined {
  if (WORKING_WEEK.test(text)) return 5
  const [, things, times] = SERIES.exec(text) ?? []
  const said = things ?? times
  return said === undefined ? undefined : amountOf(said)
}

/** "As many as are good, I'd rather have two great ones than ten" */
const AS_MANY = /\bas many\b[^.!?]{0,40}\bas\b/i

/** How many videos are wanted; unknown where both readers count differently. */
export function countTold(
  text: string,
  understanding: Understanding,
  { count: byGrammar }: GrammarReading,
  about: number,
): number | undefined {
  if (TOGETHER.test(text)) return 1
  const { passages, wishes, singleLikelihood, form } = understanding
  const told = passages
    .filter(({ part }) => part === 'count')
    .map(({ text: said, likelihood, start }) => ({ amount: amountIn(said), likelihood, start }))
  const counts = withoutOtherKinds(text, told)
  const isCounted = counts.some(({ amount, likelihood }) => amount > 1 && likelihood >= SURE)
  if (!isCounted && IN_A_ROW.test(text)) return 1
  if (!isCounted && AS_MANY.test(text)) return undefined
  const series = !isCounted && form === 'clips' ? seriesIn(text) : undefined
  if (series !== undefined && series > 1) return series
  const total = totalIn(text, counts)
  if (total !== undefined) return total
  // "A minute each" counts nothing.
  const rest = wishes.reduce(
    (said, wish) => (wish.manner === 'length' ? said.replace(wish.text, '') : said),
    text,
  )
  // "Goats, bees, dog. One clip each"
  const isOfEach = OF_EACH.test(rest) && sumOf(counts) < 2 && singleLikelihood < SINGLE
  if (isOfEach) return about > 1 ? about : thingsIn(text)
  if (counts.length === 0) return countMeant(text, understanding, byGrammar, about)
  // "3 minutes, maybe 4"
  if (counts.every(({ likelihood }) => likelihood < LIKELY) && (byGrammar ?? 0) > 1)
    return countMeant(text, understanding, undefined, about)

  const firm = counts.filter(({ likelihood }) => likelihood >= FIRM)
  const count = sumOf(firm.length > 0 ? firm : counts)
  const isSure = counts.every(({ likelihood }) => likelihood >= SURE)
  // "Could you make a video with only the part about him?"
  if ((byGrammar ?? 1) === 1 && sumOf(counts) === 1 && singleLikelihood >= FIRM) return 1
  const isLikely = count > 1 && singleLikelihood < HARDLY_SINGLE
  if (byGrammar === undefined) return isSure || isLikely ? count : undefined
  if (firm.length === 1 && firm[0]!.likelihood >= SURE && count < byGrammar) return count
  const sum = sumOf(counts)
  // "Two clips, one about the oven and one about the shop"
  const isShared = about > 1 && about === byGrammar && byGrammar < sum
  const isTotal = byGrammar === counts[0]!.amount && byGrammar > 1
  return [count, sum].includes(byGrammar) || isShared || isTotal ? byGrammar : undefined
}

/** What is to be made, where that is clear without being named, or named in another sense. */
export function formTold(
  { form, formLikelihood }: Understanding,
  named: GrammarReading,
  about: number,
): { form?: Form; impliedForm?: Form } {
  const { form: byGrammar, impliedForm, looks } = named
  // "Make this a Reel" may mean all of it, or a moment.
  const isVague = !byGrammar && !impliedForm && looks.aspect === '9:16' && about === 0
  const isOpen = form === 'nothing' || form === 'unsaid' || isVague
  // Who wants to see one thing of a video wants a clip of it.
  const least = form !== 'clips' ? SURE_FORM : about > 0 ? LIKELY : SURE
  const isLikely = formLikelihood >= least
  if (isOpen || !isLikely) return { form: byGrammar, impliedForm }
  const isImplied =
    impliedForm !== undefined && (impliedForm === form || formLikelihood < SURE_FORM)
  if (byGrammar === undefined) return { form: isImplied ? undefined : form, impliedForm }
  const isOther =
    formLikelihood >= (byGrammar === 'clips' ? (form === 'edit' ? FIRM : CERTAIN) : SURE_FORM)
  return { form: isOther ? form : byGrammar, impliedForm }
}

const ASKING =
  /^\W*(?:how (?:many|much|long|big|do|does|is|are|would)|what (?:does|would|will|is|are)|do you|does (?:it|this))\b/i

/** Whether something is surely to be made, whatever the sentence looks like. */
export const isOrder = (text: string, { form, formLikelihood }: Understanding): boolean =>
  !ASKING.test(text) && form !== 'nothing' && form !== 'unsaid' && formLikelihood >= SURE_FORM

/** "How many clips can you get out of this?" */
export const isAskingHowMany = (text: string): boolean =>
  /^\W*how many \w+\.? (?:can|could|would|will|do|are|is|fit)\b[^.!]*$/i.test(text)
