import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'

type Mark = MarkedPassage['mark']
type Rule = { of: Mark[]; before?: RegExp; behind?: RegExp; text?: RegExp; is: Mark | undefined }

const LENGTHS: Mark[] = ['length', 'most', 'least']
/** What may be the "one" of "one less" */
const COUNTED = new Set<Mark>(['count', 'further', 'results'])

/** Words right beside a mark that leave no doubt about it; the first rule that fits counts. */
const RULES: Rule[] = [
  {
    of: LENGTHS,
    before:
      /\b(?:at (?:the )?most|max(?:imum)?(?: of)?|under|below|up to|no (?:more|longer) than) $/i,
    is: 'most',
  },
  { of: LENGTHS, before: /\b(?:not?|never) (?:less|shorter) than $/i, is: 'least' },
  {
    of: ['wanted'],
    before: /\b(?:any|every)thing (?:but|except|bar|apart from)(?: for)? $/i,
    is: 'unwanted',
  },
  { of: ['wanted'], text: /^(?:bar|except(?: for)?) /i, is: 'unwanted' },
  // But not "why is there nothing about the lead?"
  {
    of: ['wanted', 'unwanted'],
    before: /(?<!\b(?:is|was|are|were|there's) (?:there )?)\b(?:nothing|not|no more) about $/i,
    is: 'unwanted',
  },
  // "The four strongest stories" are about anything.
  {
    of: ['wanted'],
    text: /^(?:(?:the|my|our|top|key|most|\d+|two|three|four|five|\p{L}+est|good) )*(?:moments|bits|parts|highlights|scenes|stories|quotes|takeaways|insights|passages|sections)$/iu,
    is: undefined,
  },
  // "Put the warm-up back in"
  { of: ['unwanted'], behind: /^ back in\b/i, is: 'wanted' },
  { of: ['unwanted'], before: /\bnot (?:only|just) (?:about )?$/i, is: undefined },
  // "That's 3 euros more"
  {
    of: ['count', 'further', 'some', 'length'],
    behind: /^ ?(?:euros?|dollars?|pounds?|francs|bucks|credits?|percent|per cent|[€$£%])/i,
    is: undefined,
  },
  // "The part between 1 and 2 minutes"
  { of: LENGTHS, before: /\b(?:part|bit|piece) between \S+ and $/i, is: undefined },
  // "From my 3 minute video"
  { of: LENGTHS, before: /\b(?:my|our|his|her|their) $/i, is: undefined },
  // "I need these in 10 minutes"
  {
    of: LENGTHS,
    text: /\b(?:m|mins?|minutes?|h|hours?)$/i,
    before: /\b(?:(?:finish\p{L}*|ready|done)(?: \p{L}+)?|need (?:them|these|those)) in $/iu,
    is: undefined,
  },
  // "It starts at 19:30, I need it by 18:00", but not "the good part starts at 12:30"
  {
    of: ['from'],
    text: /^(?:at )?\d+:\d\d$/i,
    before: /(?<!\b(?:only|part|bit|interview) )\b(?:starts|begins|opens|by) (?:at )?$/i,
    is: undefined,
  },
  // "20 seconds is way too short", "only 12 seconds?"
  {
    of: LENGTHS,
    behind: /^ (?:each )?(?:is|are|was|feels?|seems?)\b[^.!?]{0,16}\btoo (?:long|short)\b/i,
    is: undefined,
  },
  { of: LENGTHS, before: /^\W*(?:only|just) $/i, behind: /^\s*\?/, is: undefined },
  // "Give each another 15 seconds", but not "another 15 second clip"
  {
    of: LENGTHS,
    before: /\b(?:another|extra|additional) $/i,
    behind: /^(?! (?:\p{L}+ )?(?:clips?|ones?|shorts?|reels?|videos?)\b)/iu,
    is: 'longer',
  },
  { of: ['longer'], text: /^half$/i, behind: /^ (?:as long|the length|that)\b/i, is: 'shorter' },
  {
    of: ['longer', 'shorter'],
    text: /^(?:half|double|twice)$/i,
    behind: /^ (?:(?:as many)|(?:the|that) (?:number|amount))\b/i,
    is: 'count',
  },
  // "The same two in 30 seconds"
  { of: ['count', 'further'], before: /\bthe same $/i, is: undefined },
  // "One where he sings, so three altogether"
  {
    of: ['some', 'further'],
    behind: /^ (?:clips )?(?:al+ ?together|in total|in all|overall)\b/i,
    is: 'count',
  },
  // "Too short, double it"
  { of: ['count'], text: /^double$/i, behind: /^ (?:it|that|them)\b/i, is: 'longer' },
  // "This one"
  {
    of: ['count'],
    text: /^one$/i,
    before: /\b(?:this|that|which|each|every|no) $/i,
    is: undefined,
  },
  // "Only 2 more is fine", of a plan for four
  {
    of: ['further'],
    text: /^more$/i,
    before: /\b(?:\d+|one|two|three|four|five) $/i,
    is: undefined,
  },
  {
    of: ['further'],
    before: /\b(?:only|just) $/i,
    text: /\d|\b(?:one|two|three|four|five)\b/i,
    is: 'count',
  },
]

/** Words before a mark without which it would mean something else */
const OPENINGS: Partial<Record<Mark, RegExp>> = {
  // "Start at 5:20"
  from: /\b(?:start|begin)\p{L}*(?: (?:at|from|with))? $/iu,
  // "All but the third", but not "I like them all except the last"
  results: /(?<!\b(?:them|like|love|keep) )\ball (?:but|except(?: for)?) $/i,
}

function plainOf(passage: MarkedPassage, whole: string): MarkedPassage[] {
  const { mark, text, start } = passage
  const before = whole.slice(0, start)
  const behind = whole.slice(start + text.length)
  // Nobody wants a clip shorter by "one".
  const isCount = COUNTED.has(mark) || (mark === 'shorter' && /^one$/i.test(text))
  const [fewer] = (isCount && /^ (?:less|fewer)\b/i.exec(behind)) || []
  if (fewer) return [{ ...passage, mark: 'count', text: text + fewer, likelihood: 1 }]
  const rule = RULES.find(
    (each) =>
      each.of.includes(mark) &&
      (each.text?.test(text) ?? true) &&
      (each.before?.test(before) ?? true) &&
      (each.behind?.test(behind) ?? true),
  )
  if (rule) return rule.is ? [{ ...passage, mark: rule.is, likelihood: 1, contrary: 0 }] : []
  const [opening = ''] = OPENINGS[mark]?.exec(before) ?? []
  return [{ ...passage, text: opening + text, start: start - opening.length }]
}

/** "Two and a half minutes" count no clips. */
const AND_A_HALF = /\b[\p{L}\d]+ and a half (?:min\p{L}*|hours?)\b/giu

function withHalves(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const spans = [...whole.matchAll(AND_A_HALF)]
  const isIn = ({ start }: MarkedPassage, span: RegExpExecArray): boolean =>
    start >= span.index && start < span.index + span[0].length
  const others = passages.filter((each) => !spans.some((span) => isIn(each, span)))
  const halves = spans.flatMap((span): MarkedPassage[] => {
    const parts = passages.filter((each) => isIn(each, span))
    const length = parts.find(({ mark }) => LENGTHS.includes(mark)) ?? parts[0]
    const mark = length && LENGTHS.includes(length.mark) ? length.mark : 'length'
    return length ? [{ ...length, mark, text: span[0], start: span.index }] : []
  })
  return [...others, ...halves].toSorted((left, right) => left.start - right.start)
}

/** "Politics" at the start of a sentence is no name. */
function inSentence(text: string, before: string): string {
  const [first] = wordsWithTagsIn(text)
  const isOpening = /(?:^|[.!?:⏎])[\s"“•-]*$/.test(before) && !first?.is('ProperNoun')
  return isOpening && /^\p{Lu}\p{Ll}/u.test(text) ? text[0]!.toLowerCase() + text.slice(1) : text
}

/** "The hiring ones" are about hiring, and "the part where they sing" shows "where they sing". */
function asTopic(passage: MarkedPassage, whole: string): MarkedPassage {
  const { mark, start } = passage
  if (mark !== 'wanted' && mark !== 'unwanted') return passage
  const isClause = wordsWithTagsIn(passage.text).some((word) => word.is('Verb'))
  const [where = ''] = (isClause && /\b(?:where|when) $/i.exec(whole.slice(0, start))) || []
  const text =
    where +
    passage.text.replace(
      /,? (?:ones?|clips?|videos?|by itself|alone|please|pls|thanks?(?: you)?)$/i,
      '',
    )
  return {
    ...passage,
    text: inSentence(text, whole.slice(0, start)),
    start: start - where.length,
  }
}

/** "One for each {road sign}" tells by itself what is counted. */
const withoutCounted = (passages: MarkedPassage[]): MarkedPassage[] =>
  passages.filter(({ mark }, at) => mark !== 'other' || passages[at - 1]?.mark !== 'each')

export const plainMarksIn = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  withHalves(withoutCounted(passages), whole).flatMap((passage) =>
    plainOf(asTopic(passage, whole), whole),
  )
