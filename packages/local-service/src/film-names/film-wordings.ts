import { FILM_NOUN } from './film-nouns.ts'
import {
  added,
  alone,
  before,
  behind,
  first,
  inMiddle,
  instead,
  kept,
  last,
  only,
  type Operation,
  placedAt,
  replaced,
  swapped,
  without,
} from './film-operations.ts'

const NOT = String.raw`(?:(?:do|should|would|must)(?:n['’]?t| not)|never|rather not)`
const TO_BE = String.raw`(?:(?:should|must|has to|have to|needs to|can|to|be|is|are|goes?|comes?|it|the|at|as|in|very) )*`

/** The words before the films that are named, behind them, or between two of them; the first that fits counts. */
type Wording = {
  of: Operation
  before?: string
  between?: string
  behind?: string
  /** "Merge takes 1 and 3" still wants them merged. */
  saysMore?: true
  /** Of a single one, it says something else. */
  isOfSeveral?: true
  /** So it does where more follows. */
  isLast?: true
}
const WORDINGS: Wording[] = [
  { of: instead, between: 'instead of|rather than|and not' },
  { of: replaced, before: 'replace|exchange', between: 'with|by|for' },
  {
    of: swapped,
    before: 'swap|switch|exchange|change (?:the )?places?(?: of)?',
    between: 'with|for|and|&',
  },
  { of: swapped, behind: '(?:the )?other way (?:a?round|about)|swapped', isOfSeveral: true },
  { of: before, between: `${TO_BE}before` },
  { of: behind, between: `${TO_BE}(?:after|behind)` },
  {
    of: without,
    before: String.raw`leav(?:e|ing) out|(?:cut|take|throw) out|drop|skip|remove|exclude|delete|ditch|lose|omit|ignore|scrap|without|w/o|minus|except(?: for)?|apart from|(?:all|everything)(?: in one)? but|not?|${NOT} (?:use|take|include|want|need|show)|get rid of`,
  },
  { of: without, before: 'leave|take|cut|keep|throw|wants?', behind: 'out|away' },
  { of: without, before: '(?<!\\b(?:a|the|first|last) )cut', isLast: true },
  { of: without, behind: 'out', isLast: true },
  {
    of: without,
    behind: String.raw`(?:can|has to|have to|must|should) go(?! (?:first|last|at|in|before|after)\b)|${NOT} be (?:in|shown|seen|there)\b|(?:is|are|was|were) (?:\p{L}+ )?(?:bad|useless|no good|rubbish|out|blurry|shaky)`,
  },
  {
    of: without,
    behind: String.raw`[^.!?]{0,60}\b(?:(?:leave|take|cut) (?:it|them|him|her) out|(?:drop|skip|remove) (?:it|them)|(?:asked|want(?:s|ed)?) (?:not to be in it|to be (?:left )?out)|(?:${NOT}|(?:does|did)(?:n['’]?t| not)) want to be in (?:it|there))`,
  },
  {
    of: first,
    before:
      '(?:start|begin|open|lead)(?:s|ing)?(?: off| it| the \\p{L}+)? with|order(?: (?:is|should be|must be))?:?',
  },
  { of: first, behind: `${TO_BE}(?:first(?: (?:one|clip|video))?|start|beginning|front|opening)` },
  { of: inMiddle, behind: `${TO_BE}middle` },
  { of: placedAt(1), behind: `${TO_BE}second` },
  { of: placedAt(2), behind: `${TO_BE}third` },
  { of: last, before: '(?:end|finish|close)(?:s|ing)? with|then' },
  { of: last, behind: `${TO_BE}(?:last|end|close)` },
  {
    of: added,
    before: '(?:^|[.!?] )and|also(?: use| take| add)?|add|include|(?:put|bring) back(?: in)?',
  },
  { of: added, behind: 'too|as well|also|back(?: in)?' },
  { of: only, behind: `(?:is|was) the (?:right|correct) (?:one|${FILM_NOUN})` },
  { of: alone, behind: String.raw`(?:only|alone)(?! \d)` },
  { of: only, behind: 'instead' },
  { of: kept, before: 'keep|with' },
  { of: only, before: 'use|using|take|show|only|just|nothing but' },
  { of: first, before: '(?:it|this|that|these|them) with', saysMore: true },
  {
    of: only,
    before: 'merge|join|combine|stitch|put together|edit|clean up|tidy up|trim',
    saysMore: true,
  },
  { of: first, before: 'first', isOfSeveral: true },
  { of: only, behind: '(?:together|(?:in|into|as) (?:just )?(?:one|a single))', saysMore: true },
  {
    of: only,
    before: '(?:film|video|movie|lesson|reel|edit) (?:of|from|out of|with|using)',
    saysMore: true,
  },
  {
    of: only,
    before: '(?:clips?|shorts?|reels?|moments|one) (?:of|from|out of)',
    isOfSeveral: true,
    saysMore: true,
  },
]

/** "Please use take 2 first, then" says no more than "take 2 first". */
const LEADING = String.raw`(?:(?:please|only|just|put|place|move|use|take|have|let|all|everything|i|(?:i|i['’]d) (?:want|like|need)) )*`
const TRAILING = String.raw`(?:,? (?:in (?:it|there)|of course|please|then|now|(?:so )?${NOT} (?:use|take) (?:it|them|that one))(?![\p{L}'’]))*`
/** How each of them is found: by what stands before a name, behind it, or between two. */
export const READ = WORDINGS.map(
  ({ of, before, between, behind, saysMore, isOfSeveral, isLast }) => ({
    of,
    saysMore,
    isOfSeveral,
    isOfTwo: between !== undefined,
    before: new RegExp(
      String.raw`(?<![\p{L}'’])${LEADING}${before ? `(?:${before}) ` : ''}$`,
      'iu',
    ),
    between: new RegExp(`^,? (?:${between}) $`, 'iu'),
    behind: new RegExp(
      String.raw`^${behind ? String.raw`,? (?:${behind})(?![\p{L}'’])` : ''}${TRAILING}${isLast ? String.raw`(?=$|[.,;!?])` : ''}`,
      'iu',
    ),
  }),
)
