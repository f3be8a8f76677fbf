const QUOTED = /["“«]([^"”»]+)["”»]/
const PLACED =
  /\b(?:put|write|add|show|place|use)\s+(.+?)\s+(?:at|on|in|as|across|over|for)\s+(?:the\s+|its\s+|a\s+)?(?:very\s+)?(?:top|headline|title|heading|opening|start|screen|picture|it)\b/i
const NAMED = /\b(?:headline|title|heading)\b[^.:]*?(?::|\b(?:to|says?|reads?|be))\s+(.+?)[.!]?$/im
const LARGE = /(?:^|\s)\p{Lu}/u

/** "My restaurant's name, The Stew" means the name. */
const nameIn = (words: string | undefined): string | undefined =>
  words
    ?.split(',')
    .map((part) => part.trim())
    .findLast((part) => LARGE.test(part))

const HEADLINE = /headline|title|t[ií]tulo|titre|titolo|hook/i
/** A headline that exists is dressed in the editor. */
const DRESSING =
  /\b(?:bigger|smaller|larger|font|colou?r|move|higher|lower|remove|delete|hide|without|no)\b/i

/** Whether it asks for another headline, and not for one that only looks different. */
export const wantsHeadline = (request: string): boolean =>
  headlineIn(request) !== undefined || (HEADLINE.test(request) && !DRESSING.test(request))

/** The words that somebody wants to read in a clip's headline, where they wrote them. */
export const headlineIn = (request: string): string | undefined =>
  QUOTED.exec(request)?.[1]?.trim() ||
  nameIn(PLACED.exec(request)?.[1]) ||
  nameIn(NAMED.exec(request)?.[1])
