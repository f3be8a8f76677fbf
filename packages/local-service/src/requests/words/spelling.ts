/** What requests are made of; a slip in one of these would change what is understood. */
const WORDS =
  'about clips short shorts teaser summary video videos captions subtitles second seconds minute minutes pauses silences without vertical horizontal square landscape portrait facebook instagram youtube tiktok'.split(
    ' ',
  )
const SHORTEST_WITH_GAP = 7

/** "Clpis" has two letters in the wrong order, and "minuts" lacks one. */
function isSlipOf(word: string, said: string): boolean {
  if (said === word || said[0] !== word[0]) return false
  const at = [...word].findIndex((letter, place) => letter !== said[place])
  const swapped = `${word.slice(0, at)}${word[at + 1]}${word[at]}${word.slice(at + 2)}`
  const isShortened = word.length >= SHORTEST_WITH_GAP && !word.startsWith(said)
  return said === swapped || (isShortened && said === word.slice(0, at) + word.slice(at + 1))
}

/** "I dont" is "I don't". */
const BARE_NEGATION = /\b(do|does|did|is|are|was|would|could|should|have|has)nt\b/gi

const SHORT_SLIPS: Record<string, string> = {
  teh: 'the',
  hte: 'the',
  wiht: 'with',
  wtih: 'with',
  adn: 'and',
  nad: 'and',
  fo: 'of',
  fro: 'for',
  plz: 'please',
  yuo: 'you',
  hii: 'hi',
  clisp: 'clips',
}
const SHORT_SLIP = new RegExp(String.raw`\b(?:${Object.keys(SHORT_SLIPS).join('|')})\b`, 'gi')
/** "Cut out the quiet parts", "no dead space", but not "the moment the oven breaks" */
const REMOVING = String.raw`cut(?:ting)?|remov(?:e|ing)|tak(?:e|ing)|trim(?:ming)?|delet(?:e|ing)|skip(?:ping)?|drop(?:ping)?|los(?:e|ing)|get(?:ting)? rid of|tighten|leav(?:e|ing)|clos(?:e|ing)|without|no|minus`
const PAUSES = new RegExp(
  String.raw`(?<=\b(?:${REMOVING}) (?:out |up |away |any |all )*)(?:(?:the|any|all|those|these|my|our|long|awkward) )*(?:(?:quiet|silent|empty|dead|boring silent) (?:parts?|bits?|moments?|spots?|spaces?|stretches|sections?|passages?|time|air)|lulls?|breaks|silent gaps|gaps)\b(?! (?:in|of|for|with|from) )`,
  'gi',
)
/** "The same two for a wide screen", "90 seconds, widescreen", but not "clips about widescreen films" */
const WIDE_SCREEN =
  /\bfor (?:an?|the|my|our|their) (?:landscape|wide|horizontal|tv) (?:screen|monitor|display)s?\b|(?<=, |\bin )widescreen(?=$|[,.!?])/gi

export const wellSpelt = (text: string): string =>
  text
    .replace(PAUSES, 'the pauses')
    .replace(WIDE_SCREEN, (said) => (said.startsWith('for') ? 'in landscape' : 'landscape'))
    .replace(SHORT_SLIP, (slip) => SHORT_SLIPS[slip.toLowerCase()]!)
    .replace(/\bw\/(o\b)?\s*/gi, (_, out?: string) => (out ? 'without ' : 'with '))
    .replace(BARE_NEGATION, "$1n't")
    // Nobody means two clips by this.
    .replace(/\ba (minute|second) or two\b/gi, '1 to 2 $1s')
    .replace(/\b(where|what|that|there|how)s\b/gi, "$1's")
    .replace(
      /\p{L}{5,}/gu,
      (said) => WORDS.find((word) => isSlipOf(word, said.toLowerCase())) ?? said,
    )
