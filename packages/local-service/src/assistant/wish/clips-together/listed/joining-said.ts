import { SHAPE } from '../../../../requests/index.ts'
import { COMPILED, compilationIn } from '../compilations.ts'

const CLIP = `(?:clip|video|vid|film|movie|reel|short|edit|trailer|teaser|extra|${COMPILED})`
const QUALITY = String.raw`(?:(?!(?:and|of|the)\b)[\p{L}\d:-]+ ){0,3}?`
const ONE = '(?:one|1(?!:)|the same|an? (?:single|joined|long|new))'
const DONE = '(?:joined|merged|combined|stitched|glued|spliced|strung|put|cut|edited)'

/** "The storm and the dog in one clip": what stands behind all that comes together */
export const CLOSING = new RegExp(
  String.raw`\bas another\b|\b(?:all |both )?(?:in|into|as) (?:just )?${ONE}\b(?! (?:each|per|of|go|format|shape|length|style|order)\b)(?: ${QUALITY}${CLIP}\b(?! (?:each|per)\b))?|\b(?:all |both )?(?:${DONE} )?together\b(?! (?:an?|one|some|the|my|\d+)\b)|(?<!\b(?:the|that|this|my|both|new) )\b(?:joined|merged|combined|stitched|glued|spliced)\b(?! (?:from|of|out of|clips?|videos?|films?|ones?|reels?)\b)|\bback to back\b|\bin a row\b|\bone after (?:the other|another)\b`,
  'iu',
)

/** "Merge the storm and the dog", "one clip out of these": what stands before it */
const OPENING = new RegExp(
  String.raw`\b(?:join|merg|combin|stitch|splic|glu)(?:e|ing)?\b|(?<!\b(?:the|that|this|my|both) )\b(?:joined|merged|combined) (?:from|of|out of|clips?|videos?|films?|ones?|reels?)\b|\b(?:made|cut) (?:up |out )?(?:of|from)\b|\b${CLIP} (?:[^.!?,;]* )?out of\b|(?<!\b(?:the|that|this|my|our) (?:new )?)\b${COMPILED}(?: ${CLIP})? (?:of|with|from)\b|\ban? (?:long|longer|joined|single) one (?:out )?of\b|\b(?:one|clip|video)(?: more)? (?:that|which) has both\b|\ba new one with (?=the [^,.!?]+ and the\b)|\b(?:an?|one|1|another) ${QUALITY}${CLIP}(?: for (?:the|my|our) [\p{L} ]{2,20}?)?(?: (?:of|with|from|per|that has)\b|:)(?= [^.!?]*(?:,[^.!?]*(?:,|\band\b)|\bthe [^,.!?]+ and the\b|\ball\b|\beverything\b|\bboth\b|\b(?:the (?:first|last|other) (?:two|three|four|five|\d)|the (?:two|three|four|five|\d) [^.!?,]+, [^.!?,]+ (?:first|last)|these|those|them)\b|\b(?:films?|talks?|interviews?)\b))`,
  'iu',
)

/** "Two joined clips: 1+2 and 3+4" */
export const SEVERAL_JOINED =
  /\b(?:two|three|four|\d) (?:new )?(?:joined|merged|combined|long) (?:clips|videos|films|reels|ones)\b/iu

/** "One long clip per talk" */
export const PER_FILM =
  /\b(?:per|each|every) (?:film|talk|video|interview|episode|recording|speaker)\b/iu
const LONG_ONE = /\b(?:an?|one) (?:long|joined|single|combined) (?:clip|video|film|reel)\b/iu

/** "4 clips all together" are as many as that. */
const SEVERAL_CLIPS =
  /(?<!\b(?:the|all|these|those|my|our|first|last|of) )\b(?:two|three|four|five|six|\d+) (?!joined|merged|combined)(?:[\p{L}-]+ ){0,2}?(?:clips|videos|shorts|reels)\b/iu

const LINES_OF_EACH = /\b(?:lines?|sentences?) (?:each|(?:of|from) each)\b/iu
/** "A teaser of all of them" shows some lines of each, but one that is joined of them shows them all. */
function isOfLines(text: string): boolean {
  if (LINES_OF_EACH.test(text)) return true
  const kind = compilationIn(text)?.kind
  return (
    kind !== undefined && kind !== 'bestOf' && !CLOSING.test(text) && !/\bjoined\b/iu.test(text)
  )
}

const isOfMany = (text: string): boolean =>
  CLOSING.test(text) || OPENING.test(text) || (PER_FILM.test(text) && LONG_ONE.test(text))

/** "The two together don't really fit" */
const UNLIKED =
  /\b(?:together|joined|in one)\b[^.!?;,]*\b(?:(?:do|does|did|is|are|was)n['’]?t|(?:do|does|did|is|are|was) not|never) (?:really )?(?:fit|work|go|belong|good|nice|look|feel|right)\b/iu

/** Whether a text orders a clip that shows others, or several stories, one after the other */
export const isJoining = (text: string): boolean =>
  !UNLIKED.test(text) && !SEVERAL_CLIPS.test(text) && isOfMany(text) && !isOfLines(text)

/** "Under 90 seconds", "a minute at most" */
export const LENGTH = String.raw`(?:(?:up to|under|max\.?|at most|about|around|no longer than|less than|no more than) )?\b(?:(?:\d+ ?[-–] ?)?\d+ ?-?(?:s|secs?|seconds?|m|mins?|minutes?)|(?:an?|one|half a|two) (?:minutes?|mins?))\b(?: (?:max|at most|tops|total|or less|long))*`

/** What is said around the names of clips: how they come together, and how that looks */
export const AROUND_NAMES = new RegExp(
  [
    CLOSING.source,
    String.raw`\b(?:in|into|as) (?:the |an)other(?: one)?\b|\bone more(?: (?:that|which) has)?(?: both)?\b|\bnew (?:joined|merged|combined|long) ${CLIP}\b`,
    String.raw`^[^,:+]*?\b(?:wants?|would (?:like|love)|['’]d (?:like|love)|like|need|make|give|get|create|build|cut(?= (?:the|my|these|those|them)\b)|put(?! together)|join|merge|combine|stitch|splice|glue|stick|do)\b(?: (?:me|us|to|have|make|put|join|merge|create|do|see|open|start|begin|together)\b)*`,
    String.raw`\b(?:join|merge|combine|stitch|splice|glue|mix)\b`,
    LENGTH,
    String.raw`\b(?:an?|one|1(?= (?:(?:single|long|new) )?${CLIP}\b)|another|the other) ${QUALITY}(?:${CLIP}|one)\b(?: for (?:the|my|our) [\p{L} ]{2,20}?(?= (?:of|from|with)\b))?(?:(?: made)?(?: up| out)? (?:of|from|with)\b| that has\b)?`,
    String.raw`\b${COMPILED} (?:of|with|from)\b|\b(?:in )?revers\w+(?: order)?|\bbackwards?\b|\b(?:the )?other way a?round\b`,
    String.raw`\bboth ${SHAPE}\b|\bit (?:should|must|has to|needs to|can) (?:be|stay|last|run)\b`,
    SEVERAL_JOINED.source,
    String.raw`\b(?:made |joined |cut )?(?:up |out )(?:of|from)\b|\b(?:made|joined) (?:of|from)\b`,
    String.raw`\bin (?:exactly |just )?(?:that|this) order\b|\bin the order\b|\border:|\b(?:that )?(?:we|i)(?:['’]ve)?(?: already)? (?:have|made|got)(?: (?:so far|now|already|until now))*|\b(?:in|after|behind) (?:it|there|that)\b|\bfrom (?:two|three|four|five|\d) stories\b|\bnothing else\b|\binstead\b(?! of)`,
  ].join('|'),
  'giu',
)

/** What says nothing but how it looks */
export const LOOK = new RegExp(
  String.raw`\b(?:${SHAPE})\b|${LENGTH}|\bfor (?:you ?tube|tiktok|insta)`,
  'iu',
)
