import { REPLIES, type ResultTool } from './replies.ts'
import { isOfTools, type Latest, type Wish } from './wish.ts'

/** The first that fits; whatever is to happen to the film itself is done under Adjust. */
const TOOLS: [ResultTool, RegExp][] = [
  ['hook', /\b(?:headlines?|titles?|headings?|hooks?)\b/i],
  ['captions', /\b(?:captions?|subtitles?|subs|text|typos?|misspel\p{L}*|spel\p{L}*|font)\b/iu],
  [
    'framing',
    /\b(?:faces?|heads?|frame|framing|zoom\p{L}*|crop\p{L}*|out of (?:shot|picture))\b/iu,
  ],
  [
    'delete',
    /\b(?:delete|bin|trash|throw away|get rid of|drop|remove) (?:it|them|this|that|these|(?:the |clip |number )?(?:\w+ )?(?:one|clip|video)s?|\d+|both)\b(?! (?:\w+ )?(?:at|from|in|where|second)s?\b)/i,
  ],
]

const toolFor = (text: string): ResultTool =>
  TOOLS.find(([, words]) => words.test(text))?.[0] ?? 'adjust'

/** Where somebody finds by hand what they want done to some results. */
function toolAnswerOf({ text, results }: Latest, titles: string[]): string {
  const named = (results.length > 0 ? results : titles.length === 1 ? [0] : []).flatMap(
    (at) => titles[at] ?? [],
  )
  const told = new Intl.ListFormat('en').format(named.map((title) => `“${title}”`))
  return REPLIES.tools[toolFor(text)].replace('{result}', () => told || REPLIES.anyResult)
}

/** What is said of some clips only, or can only be done by hand. */
export function toolAnswersTo({ latest, isDone = false, results }: Wish): string[] {
  if (!latest) return []
  const isTooled = isOfTools(latest, isDone) || (isDone && latest.acts.includes('tool'))
  if (!isTooled) return []
  return [isDone ? toolAnswerOf(latest, results?.titles ?? []) : REPLIES.asides.oneByOne]
}
