import { GOING } from '../../message/planned-clips.ts'

const COUNT = String.raw`(?:two|three|four|five|six|\d+)`
const OLD_ONES =
  /\b(?:singles?|(?:short(?:er)?|little|small) ones|separate\w*|individual\w*|originals?|solos?|old ones)\b/iu
const UNNEEDED =
  /n['’]?t need (?:them|those|these|the|any ?more)\b|\bno longer need|\bnot needed|n['’]?t needed\b/iu
/** "Their two single clips go", but not "the single ones go first" */
const THEY_GO =
  /\b(?:clips|ones|singles|originals|videos)(?: (?:can|may|should|could|must))?(?: all| both)? go\b(?! (?:first|last|to|into|in|on|before|after|behind|up|down|with|together)\b)/iu
const KEPT = /\b(?:keep|leave|stays?|remains?)\b/iu
/** "Then take the three out", but neither "the two square ones" nor "the uncle out of them" */
const THEM_GOING = new RegExp(
  String.raw`\b(?:drop|scrap|delete|remove|lose|bin|ditch|take|throw|get rid of) (?:them|those|these|both|(?:the|all) ${COUNT})(?= *(?:$|[.!?,;]|(?:out(?! of)|away|then|now|please|afterwards)\b))`,
  'iu',
)
/** "The other two", but not "the other square one" */
const LEFT_ONES = new RegExp(
  String.raw`(?:\bthe |^\W*)(?:others|rest|remaining (?:${COUNT}|ones|clips)|other (?:${COUNT}|ones|clips))\b(?! (?:of|about|with|from)\b)`,
  'iu',
)

/** "Instead of the separate ones" */
const INSTEAD = /\b(?:instead of|in place of|replac\w+)\b/iu
/** But not "the dress instead of the melon" */
const INSTEAD_OF_THEM =
  /\bin their place\b|\b(?:instead of|in place of|replac\w+) (?:them|these|those|all|both|the (?:two|three|four|\d+))\b/iu

/** "Leave 4 alone" */
const ALONE = /^\W*(?:keep|leave) [^.!?,;]*\b(?:alone|as (?:it is|they are))\b/iu

/** "No new video", "not a new one": it comes in the place of what is there. */
export const NO_NEW =
  /(?:\band |\bbut )?\b(?:no|not an?|without an?) (?:new|extra|further|additional|separate) (?:clip|video|one)s?(?=\s*(?:$|[.,;!?]))/iu

/** What becomes of the clips of which one is put together, or of all others; nothing where it speaks of neither */
export function fateIn(text: string): 'kept' | 'gone' | 'others gone' | undefined {
  if (NO_NEW.test(text)) return 'gone'
  const isGone = [GOING, UNNEEDED, INSTEAD, THEY_GO].some((each) => each.test(text))
  if (LEFT_ONES.test(text)) return isGone ? 'others gone' : KEPT.test(text) ? 'kept' : undefined
  if (THEM_GOING.test(text) || INSTEAD_OF_THEM.test(text)) return 'gone'
  if (ALONE.test(text)) return 'kept'
  if (!OLD_ONES.test(text)) return undefined
  return KEPT.test(text) ? 'kept' : isGone ? 'gone' : undefined
}
