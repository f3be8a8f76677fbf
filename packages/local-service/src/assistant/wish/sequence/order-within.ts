const SENTENCE = '(?:sentence|line|quote)s? (?:with|where|about|that|when|on|saying)\\b[^,.;:!?]*?'
const ENDING = '(?:ending|punch ?line|(?:very )?(?:last|final) (?:sentence|line))'
const FIRST =
  '(?:first(?! (?:sentence|line|clip|one|video)s?\\b)|(?:at|to) the (?:very )?(?:beginning|start|front|top)|up ?front)'
/** But not "the last line can go and the dog first" */
const BETWEEN = String.raw`(?:(?!\b(?:and|but|out|away)\b|\bgo(?:es)?\b(?! (?:first|at|to|up)\b))[^,.;:!?])*?`
const CLIP = String.raw`\b(?:the|my|that|this) (?:[\p{L}\d'’-]+ ){0,4}?(?:clip|one|video|short)\b`

/** "I'd love the ending first", "start with the punchline", "the line about the cupboard at the beginning" */
const SAID_FIRST = new RegExp(
  [
    String.raw`(?<!\b(?:about|with) )\b(?:the|its|his|her|their) (?:${ENDING}|${SENTENCE})\b${BETWEEN}\b${FIRST}`,
    String.raw`\b(?:start|begin|open|lead)\w*\b[^,.;:!?]*? with (?:the|its|his|her|their) ${ENDING}\b`,
  ].join('|'),
  'iu',
)
/** "In the socks clip the pairs first, then the rest": of several clips in one, that is an order of these. */
const FIRST_WITHIN = new RegExp(
  [
    String.raw`\b(?:in|within|of) ${CLIP}[^.!?]*?\b${FIRST}[^.!?]*?\bthen\b`,
    String.raw`${CLIP} (?:(?:should|can|could|must|to|has to) )?(?:start|begin|open)s? with [^.!?]*?\bthen\b`,
  ].join('|'),
  'iu',
)
/** "Add the line about the roof at the beginning" wants it in. */
const ADDING = /\b(?:add|insert|include|bring|missing|lack\w*|back)\b/i
const SENTENCES = /(?<=[.!?])\s+/
const CLAUSES = /(?<=[,;:–]\s+)(?=\S)|(?<=\s)(?=(?:and|but)\b)/i
/** What else a sentence wants behind such an order */
const OTHER =
  /^(?:(?:and|but|also|please) )*(?:make|put|give|take|cut|drop|remove|replace|swap|add|one more|another|call|the (?:others?|rest) (?:can|should|stays?))\b/i
/** "And only then how she waited and knitted" */
const REST = /^(?:and |but )?(?:only |just )?(?:then|after that|followed by)\b/i
const ASKING =
  /^(?:is|would) (?:that|this|it) (?:be )?(?:possible|ok(?:ay)?|doable)\b|^(?:can|could) you do (?:that|this)\b/i
/** "In the socks clip, the ending first", "socks: the ending first" */
const ITS_CLIP = /^\W*(?:(?:and|but) )?(?:(?:in|within|for|with|of)\b.*|[^:]*:\s*)$/i
const IT = /\b(?:it|that one)\b/i

/** A sentence of a message without what it says of the order within a clip */
function leftOf(sentence: string, isOfJoined: boolean): string {
  const found = SAID_FIRST.exec(sentence) ?? (isOfJoined ? null : FIRST_WITHIN.exec(sentence))
  if (!found) return sentence
  const clauses = sentence.split(CLAUSES)
  const ends = clauses.map((_, at) => clauses.slice(0, at + 1).join('').length)
  const at = ends.findIndex((end) => end > found.index)
  const first = ITS_CLIP.test(clauses[at - 1] ?? 'none') ? at - 1 : at
  const end = found.index + found[0].length
  const isOfRest = clauses.some((clause) => REST.test(clause))
  const next = clauses.findIndex(
    (clause, place) =>
      ends[place - 1]! >= end &&
      (OTHER.test(clause) || (!isOfRest && /^(?:and|but)\b/i.test(clause))),
  )
  const last = next < 0 ? clauses.length : next
  const said = clauses.slice(first, last).join('')
  if (ADDING.test(said)) return sentence
  // "… and make it square" speaks of the clip that was named with that.
  const [clip] = new RegExp(CLIP, 'iu').exec(said) ?? []
  const behind = clauses.slice(last).join('')
  const left = [...clauses.slice(0, first), clip ? behind.replace(IT, clip) : behind].join('')
  return left.replace(/[\s,;:–]+$/, '').replace(/(?<=\p{L})$/u, '.')
}

/**
 * What else a message says that wants something of a clip to be said before the rest of it; nothing where it wants no such
 * thing
 */
export function besideOrderWithin(message: string, isOfJoined: boolean): string | undefined {
  const sentences = message.split(SENTENCES)
  const left = sentences.map((sentence) => leftOf(sentence, isOfJoined))
  if (left.every((sentence, at) => sentence === sentences[at])) return undefined
  return left.filter((sentence) => sentence && !ASKING.test(sentence)).join(' ')
}
