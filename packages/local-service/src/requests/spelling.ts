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

/** A polite question is a request all the same. */
const POLITE =
  /\b(?:(?:is it|would it be|if it's|if it is) possible to|is there (?:a|any) (?:way|chance) (?:to|you (?:can|could))|any chance (?:you (?:can|could)|to|of)|do you think you (?:can|could)|(?:do|would) you mind|are you able to)\b/gi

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
  clisp: 'clips',
}
const SHORT_SLIP = new RegExp(String.raw`\b(?:${Object.keys(SHORT_SLIPS).join('|')})\b`, 'gi')
/** "…, that sort of thing" */
const AND_SO_ON =
  /,?\s*(?:and )?\b(?:that (?:sort|kind) of (?:thing|stuff)|(?:and )?so on|etc\.?|(?:and )?stuff like that|things like that)(?![\p{L}])/giu

/** "3 is too many" wants fewer, and not 3. */
const TOO_MANY =
  /\b\w+(?: (?:clips|shorts|reels))? (?:is|are|was|were) (?:way |far )?(too many|too few|not enough)\b/gi
/** "Swap the bees for the dog" */
const SWAP = /\b(?:swap|replace|exchange|switch) (\S+(?: \S+){0,4}?) (?:for|with|by) /gi

/** Ways to say that something is not wanted, each in the words that are read here. */
const EXCEPT = /\b(?:except for|apart from|aside from|other than|excluding|minus)\b/gi
const AVOID =
  /\b(?:(?:stay|keep|steer) (?:away|clear) (?:from|of)|(?:hold|spare (?:me|us))(?= the\b)|(?:i|we)(?:'m| am|'re| are| do)(?:n't| not) (?:really |that |particularly )?(?:need|interested in|care about|a fan of|into)) /gi
const EXCLUDED = /\b((?:(?:the|any|all) )?[\p{L}-]+) (?:excluded|omitted|excepted|aside)\b/giu

export const wellSpelt = (text: string): string =>
  text
    .replace(POLITE, 'can you')
    .replace(TOO_MANY, '$1')
    .replace(EXCEPT, 'except')
    .replace(AVOID, 'avoid ')
    .replace(EXCLUDED, 'without $1')
    .replace(SWAP, 'forget $1, do ')
    .replace(/(^|\s)\d\)\s+/g, '. ')
    .replace(/\bclips?\s*[:=]\s*(\d+)/gi, '$1 clips')
    .replace(/(?<!\b(?:per|each|every)\s)\b(?:topics?|subject|theme)\s*[:=]\s*/gi, 'about ')
    .replace(/\b(?:format|shape|length|duration|platform)\s*[:=]\s*/gi, '')
    .replace(/\bin which\b/gi, 'where')
    .replace(/\bno way\b/gi, 'no')
    .replace(/\b(\d+)\s+(?:max(?:imum)?|tops)\b/gi, '$1')
    .replace(/\b(\d+)\s*x\s*(?=\d)/gi, '$1 clips of ')
    .replace(/\b(\d+)\s*x\s+(?=\p{L})/giu, '$1 ')
    .replace(AND_SO_ON, '')
    .replace(SHORT_SLIP, (slip) => SHORT_SLIPS[slip.toLowerCase()]!)
    .replace(BARE_NEGATION, "$1n't")
    .replace(/\b(where|what|that|there|how)s\b/gi, "$1's")
    .replace(
      /\p{L}{5,}/gu,
      (said) => WORDS.find((word) => isSlipOf(word, said.toLowerCase())) ?? said,
    )
