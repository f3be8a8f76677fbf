import type { Reading } from './reading.ts'
import { topicPhraseOf } from './topic-phrases.ts'

/** "The piano for the school", "the crates being too wide for the racks" */
const GOING_ON =
  /^(?: |, (?=with|where|when|who)\b)(?:where|when|who|for|with|of|in|on|at|from|to|into|onto|under|behind|after|before|by|out|off|being|too|that|which|\p{L}+ing) [^,.;:!?()⏎“”"]+/iu
/** What else is said in the same breath is no longer about the topic. */
const OTHER =
  /\b(?:please|pls|thanks?|also|as well|instead|but|because|(?:is|are|was|has|have|should|would|could|can|must|needs?)\b|and (?:one|another|make|i|we|you|then|also|put|add|keep|no|not)\b).*$/i

/**
 * Each topic of a message with the words that go on from it: they may describe it, or tell what the clip is
 * for. Only the film tells which.
 */
export const descriptionsIn = ({ text, passages }: Reading): string[] =>
  passages.flatMap((passage, at) => {
    if (passage.mark !== 'wanted') return []
    const behind = text.slice(passage.start + passage.text.length, passages[at + 1]?.start)
    const rest = GOING_ON.exec(behind)?.[0].replace(OTHER, '').trimEnd()
    return rest ? topicPhraseOf(passage.text + rest.replace(/^,/, '')) : []
  })
