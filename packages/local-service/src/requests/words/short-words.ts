/** What people in a hurry write for words that tell what they want */
const SPELT = {
  abt: 'about',
  b4: 'before',
  bc: 'because',
  cos: 'because',
  cuz: 'because',
  esp: 'especially',
  n: 'and',
  nevermind: 'never mind',
  nvm: 'never mind',
  ppl: 'people',
  prob: 'probably',
  probs: 'probably',
  rly: 'really',
  smth: 'something',
  tho: 'though',
  thru: 'through',
  vid: 'video',
  vids: 'videos',
  w: 'with',
  'w/': 'with',
  'w/o': 'without',
}
const SHORT = new RegExp(
  String.raw`(?<=^|[\s(])(?:${Object.keys(SPELT)
    .toSorted((one, other) => other.length - one.length)
    .join('|')})(?=$|[\s,.;:!?)])`,
  'gi',
)

/** They only say how much somebody means it. */
const EMPHASIS =
  /(?:^|(?<=[\s(]))(?:def|deff?o|definitely|obvs) |,? (?:def|deff?o|definitely|obvs)(?=$|[\s,.;:!?)])/gi

/** "The first two again but punchier", but not "punchier captions" */
const PUNCHIER =
  /\b(?:punchier|snappier|crisper|zippier|pacier|with more (?:punch|pace))\b(?! (?:\p{L}+ )?(?:captions?|subtitles?|titles?|colou?rs?|music|sound|looks?|fonts?)\b)/giu

/** "Bring the bees back and kick the goat", but not "where they run and kick the ball" */
const KICKED =
  /(?<=(?:^|[.!?;,]\s+|\band )(?:please |pls )?)(?<!\b(?:where|when|who|how|that|which)\b[^.!?]*)(?:kick|boot|axe)(?= (?:the|that|this|those|these|it|them|number|clip)\b)(?![^.!?;,]*\b(?:out|off)\b)/gi

/** "You left out the piano", but not "you left out the last sentence" */
const LEFT_OUT =
  /\b(?:you|u)(?:['’]?ve| have)? left out(?= )(?![^.,;:!?]*\b(?:sentence|line|bit|part|word|end|ending|beginning|start)s?\b)/gi

/** "Could it go down to its best bit?" */
const BEST_LEFT =
  /\b(?:(go|come|get|be) |((?:boil|trim|shorten|cut)\p{L}*) )?down to (?:just |only )?(?:its|the|his|her|their) (?:very )?(?:best|strongest|funniest|most \p{L}+) (?:bit|part|moment)s?\b/giu

/** "A handful of short clips" */
const HANDFUL =
  /\ba (?:good )?handful(?: of)?(?= (?:[\p{L}-]+ ){0,3}(?:clips|ones|shorts|reels|videos|moments|stories)\b)/giu

/** "Something quiet to finish with": what comes last is the end, whoever says so. */
const FINISHING =
  /(?<=\b(?:something|one)\b[^.,;:!?]*) to (?:finish|end|close)(?: (?:it|things))?(?: off)? (?:with|on)\b/gi

/** "The priest w the mask", "nothing abt politics", "goose + lamb" */
export const withShortWordsSpelt = (text: string): string =>
  text
    .replaceAll(EMPHASIS, '')
    .replaceAll(HANDFUL, 'five')
    .replaceAll(BEST_LEFT, (_, going?: string, cut?: string) =>
      going ? 'be half as long' : cut ? 'half as long' : 'to half its length',
    )
    .replaceAll(PUNCHIER, 'tighter')
    .replaceAll(KICKED, 'bin')
    .replaceAll(LEFT_OUT, 'you forgot')
    .replaceAll(FINISHING, '')
    .replaceAll(SHORT, (short) => SPELT[short.toLowerCase() as keyof typeof SPELT])
    .replaceAll(/(?<=\p{L}\s)\+(?=\s\p{L})/gu, 'and')
