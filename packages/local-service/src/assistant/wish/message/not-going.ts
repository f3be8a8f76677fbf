import { SHAPE } from '../../../requests/index.ts'

const GOING = String.raw`(?:go(?:es)?(?: away)?|disappears?|be (?:removed|deleted|dropped|thrown (?:out|away)))`
const END = String.raw`(?= *(?:$|[.,;:!?]|(?:please|pls|and|but)\b))`
/** "The goat clip itself must not go", but not "it must not go on like this" */
const NOT_GOING = new RegExp(
  String.raw`(?: (?:itself|themselves))? (?:(?:must|should|ca|is|are)n['’]?t|(?:must|should|can|may|is|are) ?not)(?: (?:supposed|meant))?(?: to)? ${GOING}${END}`,
  'giu',
)
/** "No clip goes", "nothing else should go" */
const NONE_GOING = new RegExp(
  String.raw`\b(?:no (?:clips?|videos?)|none(?: of (?:them|these|those|the clips))?|nothing)(?: else)?(?: (?:must|should|may|can|is to|has to))? ${GOING}${END}`,
  'giu',
)

/** "The singles can all go" */
const ALL_GOING = new RegExp(
  String.raw`\b(can|may|should|must) (?:all|both) (?=${GOING}${END})`,
  'giu',
)

/** "Clip 1 stays what it is, just upright" changes it. */
const ONLY_SHAPED = new RegExp(
  String.raw` (?:stays?|remains?)(?: (?:what|as|how) (?:it is|they are)| the same| like that)?,? (?:just|only|but)(?= (?:(?:in|make it|make them) )?${SHAPE}\b)`,
  'giu',
)

/** A message that forbids to take something out, in the words of one that keeps it */
export const withStayingTold = (text: string): string =>
  text
    .replaceAll(NONE_GOING, 'everything stays')
    .replaceAll(NOT_GOING, ' stays')
    .replaceAll(ALL_GOING, '$1 ')
    .replaceAll(ONLY_SHAPED, '')
