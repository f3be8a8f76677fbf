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
  // But not "why is there nothing about the lead?"
  {
    of: ['wanted', 'unwanted'],
    before: /(?<!\b(?:is|was|are|were|there's) (?:there )?)\b(?:nothing|not|no more) about $/i,
    is: 'unwanted',
  },
  // "Put the warm-up back in"
  { of: ['unwanted'], behind: /^ back in\b/i, is: 'wanted' },
  { of: ['unwanted'], before: /\bnot (?:only|just) (?:about )?$/i, is: undefined },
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

/** "Not the story with the mayor", "skip the small talk and the prices": what is joined stays out with it. */
const WITH_IT = /^(?:with|about|of|from|where|when|and|or|nor)(?: also)?(?: where| when)?$/i

function withSide(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const all: MarkedPassage[] = []
  for (const passage of passages) {
    const before = all.at(-1)
    const between = before && whole.slice(before.start + before.text.length, passage.start).trim()
    const isPart =
      passage.mark === 'wanted' && before?.mark === 'unwanted' && WITH_IT.test(between ?? '')
    all.push(isPart ? { ...passage, mark: 'unwanted' } : passage)
  }
  return all
}

/** "Only from the second half, first half is the other speaker" */
const withoutTold = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.filter(({ mark, text, start }) => {
    const isTold =
      mark === 'from' && /^ (?:is|was|are|were)\b/i.test(whole.slice(start + text.length))
    return !isTold || !passages.some((other) => other.mark === 'from' && other.start < start)
  })

/** "20 seconds off the start" is one place, however its words are marked. */
function withWholePlaces(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const all: MarkedPassage[] = []
  for (const passage of passages) {
    const before = all.at(-1)
    const isOfPlace = passage.mark === 'from' || passage.mark === 'leftOut'
    const between = before && whole.slice(before.start + before.text.length, passage.start)
    if (isOfPlace && before?.mark === passage.mark && /^ (?:off|from) $/i.test(between ?? '')) {
      const text = whole.slice(before.start, passage.start + passage.text.length)
      all.splice(-1, 1, { ...passage, start: before.start, text })
    } else all.push(passage)
  }
  return all
}

/** "The hiring ones" are about hiring, and "the part where they sing" shows "where they sing". */
function asTopic(passage: MarkedPassage, whole: string): MarkedPassage {
  const { mark, start } = passage
  if (mark !== 'wanted' && mark !== 'unwanted') return passage
  const isClause = wordsWithTagsIn(passage.text).some((word) => word.is('Verb'))
  const [where = ''] = (isClause && /\b(?:where|when) $/i.exec(whole.slice(0, start))) || []
  const text = where + passage.text.replace(/ (?:ones?|clips?|videos?|by itself|alone)$/i, '')
  return { ...passage, text, start: start - where.length }
}

export const plainMarksIn = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  withoutTold(withSide(withWholePlaces(passages, whole), whole), whole).flatMap((passage) =>
    plainOf(asTopic(passage, whole), whole),
  )
