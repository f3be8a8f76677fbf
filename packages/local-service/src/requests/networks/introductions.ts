import type { Passage } from '@kavrix/request-reader'

import { type AskedTopic } from '../words/topics.ts'
import { topicNamed } from './topic-passages.ts'

const KIN = String.raw`(?:great[- ]?|grand)*(?:uncle|aunt|friend|neighbour|cousin|brother|sister|dad|father|son|mum|mother|daughter|grandma|grandpa|nan|husband|wife|boss)`
const NAME = String.raw`\p{Lu}\p{L}+`
/**
 * "My dad is Martin", "Anton (the neighbour) is my uncle", "my dad is the martin she talks about",
 * "Maria with the coffee was my great-aunt"
 */
const RELATIVE = new RegExp(
  String.raw`\b(?:[Mm]y|[Oo]ur) (?:great )?${KIN} (${NAME})|\b[Mm]y \p{L}+(?:[- ]in[- ]law)? is (?:the )?(${NAME}|\p{L}+(?= s?he (?:talks|speaks)))|(?<!\p{L})(${NAME})(?: \([^)]{0,40}\)| with the \p{L}+)?(?: is| was|'s|’s) my\b`,
  'u',
)
/** "Her means a lot to us" are words around somebody who was named before. */
const SOMEBODY =
  /^(?:him|her)\b(?! \p{L}+(?:$| (?:and|with|in)\b)).*$|\b(?:him|her)\b(?=$| on\b| at\b)/iu

/** "The part about him" is about whoever was named before. */
export function withName(passage: Passage, text: string): Passage {
  const name = RELATIVE.exec(text)?.slice(1).find(Boolean)
  return name ? { ...passage, text: passage.text.replace(SOMEBODY, name) } : passage
}

/** "We are the hikers from Holland" */
const INTRODUCED =
  /\b(?:we are|we're|i am|i'm) the (\p{L}+(?: (?:from|with|of|in) (?:the )?\p{L}+)?)(?= (?:he|she|they|you|who|that|in)\b|\s*(?:[.,:;!?)(•]|$))/iu
const THAT_STORY = /\b(?:that|this|the|our) (?:story|piece|bit|part|passage|moment)\b/i

/** Whom "that story" is about, where nothing else says it. */
export function introducedIn(text: string): AskedTopic | undefined {
  const [, group] = INTRODUCED.exec(text) ?? []
  return group && THAT_STORY.test(text) ? topicNamed(group) : undefined
}
