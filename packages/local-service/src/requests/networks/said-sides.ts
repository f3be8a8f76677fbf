import type { Passage } from '@kavrix/request-reader'

/** "Must stay: the boat, Bruno" */
const STAYING =
  /\b(?:must|has to|have to|should) (?:stay|remain|be|go)(?: in(?: there)?)?\s*:[^.!?]*$/i
/** "Please leave in that he came over in his slippers" */
const LEFT_IN = /\b(?:leave|keep) in (?:(?:that|the|where|how|when) )?$/i
/** "Can go: the election, the bees" */
const GOING =
  /\b(?:can|could|may|should|must|has to|have to) (?:go|be cut|stay out|leave)\s*:[^.!?]*$/i
/** "Nothing you have to see, like the dog on her foot" */
const EXAMPLE_OF_NONE =
  /\b(?:no|nothing|without|avoid|leave out|skip)\b[^.!?]*\b(?:like|such as|for example|e\.g\.|eg)\s*$/i
/** "The boat is a must" */
const IS_MUST = /^ (?:is|are) (?:a|an absolute) must\b/i

/** As the words around it say it plainly, whatever the networks have made of them. */
export function asSaid(passage: Passage, text: string): Passage {
  const before = text.slice(0, passage.start)
  const after = text.slice(passage.start + passage.text.length)
  const isWanted = STAYING.test(before) || LEFT_IN.test(before) || IS_MUST.test(after)
  if (!isWanted && !GOING.test(before) && !EXAMPLE_OF_NONE.test(before)) return passage
  return { ...passage, part: isWanted ? 'wanted' : 'unwanted', likelihood: 1, contrary: 0 }
}
