import type { MarkedPassage } from '@kavrix/request-reader'

type Mark = MarkedPassage['mark']
type Rule = { of: Mark[]; before?: RegExp; behind?: RegExp; text?: RegExp; is: Mark | undefined }

const LENGTHS: Mark[] = ['length', 'most', 'least']
/** What may be the "one" of "one less" */
const COUNTED = new Set<Mark>(['count', 'further', 'results'])
const UNIT = /\b(?:s|secs?|seconds?|m|mins?|minutes?)$/i

/** Words right beside a mark that leave no doubt about it; the first rule that fits counts. */
const RULES: Rule[] = [
  // "At least 40", "30 max"
  { of: LENGTHS, before: /\b(?:at (?:the )?least|minimum(?: of)?|no less than) $/i, is: 'least' },
  { of: LENGTHS, behind: /^ (?:or more|at (?:the )?least|minimum|min)\b/i, is: 'least' },
  {
    of: LENGTHS,
    before:
      /\b(?:at (?:the )?most|max(?:imum)?(?: of)?|under|below|up to|no (?:more|longer) than) $/i,
    is: 'most',
  },
  { of: LENGTHS, behind: /^ (?:or less|at (?:the )?most|max(?:imum)?|tops)\b/i, is: 'most' },
  { of: ['wanted', 'unwanted'], before: /\b(?:nothing|not|no more) about $/i, is: 'unwanted' },
  // "I need these in 10 minutes"
  {
    of: LENGTHS,
    text: /\b(?:m|mins?|minutes?|h|hours?)$/i,
    before: /\b(?:(?:finish\p{L}*|ready|done)(?: \p{L}+)?|need (?:them|these|those)) in $/iu,
    is: undefined,
  },
  // "The definition at approx. 17:40"
  { of: LENGTHS, text: /^\d+:\d\d$/, before: /\bat (?:\p{L}+\.? )?$/iu, is: undefined },
  // "It starts at 19:30", but not "the good part starts at 12:30"
  {
    of: ['from'],
    text: /^(?:at )?\d+:\d\d$/i,
    before: /(?<!\b(?:only|part|bit|interview) )\b(?:starts|begins|opens) (?:at )?$/i,
    is: undefined,
  },
  // "The first 10 minutes are about my dad"
  {
    of: ['from'],
    behind: /^ (?:is|are|was|were) (?:\p{L}+ )?about\b/iu,
    is: undefined,
  },
  // "I need it by 18:00"
  { of: ['from'], before: /\bby $/i, is: undefined },
  { of: ['from'], text: /^by\b/i, is: undefined },
  // "My 3 minute video"
  {
    of: LENGTHS,
    before: /\b(?:my|our|this|the|his|her|their) $/i,
    behind:
      /^[ -](?:\p{L}+ )?(?:video|film|talk|recording|podcast|lecture|interview|stream|episode)\b/iu,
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
    text: UNIT,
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
  // "The professional one"
  { of: ['count'], text: /^one$/i, before: /\bthe \p{L}+ $/iu, is: undefined },
  // "This one", "one of them"
  {
    of: ['count'],
    text: /^one$/i,
    before: /\b(?:this|that|which|each|every|no) $/i,
    is: undefined,
  },
  {
    of: ['count', 'further'],
    text: /^one$/i,
    behind: /^ of (?:them|these|those)\b/i,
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
  // "One does need the context", "the same two in 30 seconds"
  {
    of: ['count'],
    text: /^one$/i,
    behind: /^ (?:does|needs?|can|has|should|must)\b/i,
    is: undefined,
  },
  { of: ['count', 'further'], before: /\bthe same $/i, is: undefined },
  { of: ['further'], text: /\b(?:less|fewer)\b/i, is: 'count' },
]

/** Words before a mark without which it would mean something else */
const OPENINGS: Partial<Record<Mark, RegExp>> = {
  // "Start at 5:20"
  from: /\b(?:start|begin)\p{L}*(?: (?:at|from|with))? $/iu,
  // "All but the third"
  results: /\ball (?:but|except(?: for)?) $/i,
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

/** "Not the story with the mayor": what belongs to a topic stays out with it. */
function withSide(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  return passages.map((passage, at) => {
    const before = passages[at - 1]
    if (passage.mark !== 'wanted' || before?.mark !== 'unwanted') return passage
    const between = whole.slice(before.start + before.text.length, passage.start)
    const isPart = /^(?:with|about|of|from|where|when)\b/i.test(between.trim() + passage.text)
    return isPart && /^[\s\p{L}]{0,7}$/u.test(between) ? { ...passage, mark: 'unwanted' } : passage
  })
}

/** "Only from the second half, first half is the other speaker" */
const withoutTold = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.filter(({ mark, text, start }) => {
    const isTold =
      mark === 'from' && /^ (?:is|was|are|were)\b/i.test(whole.slice(start + text.length))
    return !isTold || !passages.some((other) => other.mark === 'from' && other.start < start)
  })

export const plainMarksIn = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  withoutTold(withSide(passages, whole), whole).flatMap((passage) => plainOf(passage, whole))
