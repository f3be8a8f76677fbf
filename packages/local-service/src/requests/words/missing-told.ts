const LOST =
  /\blost (?:its|their|his|her|all|some|the|an?)\b|\b(?:has|have) (?:disappeared|vanished|gone missing)\b/i
const TAKING = /\b(?:drop|delete|remove|scrap|bin|ditch|lose|throw|kick|rid|out|away|go(?:es)?)\b/i

const NOT = String.raw`\b(?:is|are|was|were|do|does|did|can|could|will|would|has|have)(?:n['’]?t| not)\b|\bcannot\b`
const SENSELESS = String.raw`${NOT}|\b(?:nobody|no ?one|nothing|never|hardly)\b|\bmakes? (?:no|little|less) sense\b`
/** "Without the brother one does not understand it", but not "without the brother please, he is not funny" */
const WITHOUT = new RegExp(
  String.raw`(?:^|[.!?;:]\s+)(?:(?:but|and|hm+|because|since)\W+)*without (?![^.!?;:]*\b(?:please|pls)\b)[^.!?;:]*(?:${SENSELESS})`,
  'i',
)

const SENTENCES = /(?<=[.!?])\s+(?=\S)/

/** Whether a text says nothing but what would be missing without something: why somebody wants it, and no order */
export const isOnlyMissing = (text: string): boolean =>
  WITHOUT.test(text) && text.trim().split(SENTENCES).length === 1 && !TAKING.test(text)

/** Whether a text tells what something lacks, or would: that takes nothing out. */
export const tellsMissing = (text: string): boolean =>
  (LOST.test(text) || WITHOUT.test(text)) && !TAKING.test(text)
