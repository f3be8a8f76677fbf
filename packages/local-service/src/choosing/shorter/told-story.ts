import { missingIn, type ToldStory } from '@kavrix/request-reader'

import { wordsIn } from '../../english/words.ts'
import { linksIn } from './links.ts'
import { factsOf, type SentenceFacts } from './sentence-facts.ts'

/** "She said, my husband drowned in 1962" */
const SPOKEN = /\b(?:said|says|say|asked|asks|wrote|whispered|told)\b[^.]*,/i
/** "One night", "At the opening" */
const HAPPENING = /^(?:one|once|on|in|at|after|last|when|then)\b/i

/** What tells how much of its story a sentence tells, and how it speaks of others */
const signsOf = (text: string, missed: number, facts: SentenceFacts): number[] =>
  [
    missed,
    wordsIn(text).length / 10,
    SPOKEN.test(text),
    HAPPENING.test(text),
    facts.meansThing,
    facts.meansSeveral,
    facts.isPointing,
    facts.isLeaning,
    facts.isAsking,
    facts.isShort,
    facts.isFragment,
    facts.named.size > 0,
    facts.meant.size > 0,
  ].map(Number)

/** What is known of a story before some of its sentences are chosen */
export function toldStoryOf(said: string[]): ToldStory {
  const facts = said.map(factsOf)
  const missing = missingIn(said)
  const least = Math.min(...missing)
  return {
    said,
    signs: said.map((text, at) => signsOf(text, missing[at]! - least, facts[at]!)),
    links: linksIn(facts),
  }
}
