/** Ways to say one thing, each with the words in which it is read here. */

/** A polite question is a request all the same. */
const POLITE =
  /\b(?:(?:is it|would it be|if it's|if it is) possible to|is there (?:a|any) (?:way|chance) (?:to|you (?:can|could))|any chance (?:you (?:can|could)|to|of)|do you think you (?:can|could)|(?:do|would) you mind|are you able to)\b/gi

/** "…, that sort of thing" */
const AND_SO_ON =
  /,?\s*(?:and )?\b(?:that (?:sort|kind) of (?:thing|stuff)|(?:and )?so on|etc\.?|(?:and )?stuff like that|things like that)(?![\p{L}])/giu

/** "3 is too many" wants fewer, and not 3. */
const TOO_MANY =
  /\b(?:\d+|two|three|four|five|six|eight|ten|that|this|it|these|those)(?: (?:clips|shorts|reels))? (?:is|are|was|were) (?:way |far )?(too many|too few|not enough)\b/gi
/** "Swap the bees for the dog" */
const SWAP = /\b(?:swap|replace|exchange|switch) (\S+(?: \S+){0,4}?) (?:for|with|by) /gi

/** Ways to say that something is not wanted, each in the words that are read here. */
const EXCEPT = /\b(?:except for|apart from|aside from|other than|excluding|minus)\b/gi
const AVOID =
  /\b(?:(?:stay|keep|steer) (?:away|clear) (?:from|of)|(?:hold|spare (?:me|us))(?= the\b)|(?:i|we)(?:'m| am|'re| are| do)(?:n't| not) (?:really |that |particularly )?(?:need|interested in|care about|a fan of|into)) /gi
const EXCLUDED = /\b((?:(?:the|any|all) )?[\p{L}-]+) (?:excluded|omitted|excepted|aside)\b/giu

const WORDINGS: [RegExp, string][] = [
  [POLITE, 'can you'],
  [AND_SO_ON, ''],
  [TOO_MANY, '$1'],
  [EXCEPT, 'except'],
  [AVOID, 'avoid '],
  [EXCLUDED, 'without $1'],
  [SWAP, 'forget $1, do '],
  [/\bno way\b/gi, 'no'],
  [/\bless (?:talk(?:ing)? )?(?:about|of|on)\b/gi, 'nothing about'],
  [/(^|[,.;]\s*|\b(?:and|but) )more about\b/gi, '$1just about'],
  [/\bin which\b/gi, 'where'],
  [/ ?\bthis time(?: around)?\b/gi, ''],
  // "1) find the part about stress 2) add captions"
  [/(^|\s)\d\)\s+/g, '. '],
  // "Clips: 3, topic: bread, format: square"
  [/\bclips?\s*[:=]\s*(\d+)/gi, '$1 clips'],
  [/(?<!\b(?:per|each|every)\s)\b(?:topics?|subject|theme)\s*[:=]\s*/gi, 'about '],
  [/\b(?:format|shape|length|duration|platform)\s*[:=]\s*/gi, ''],
  // "3 max", "2 x 30 seconds", "3x reels"
  [/\b(\d+)\s+(?:max(?:imum)?|tops)\b/gi, '$1'],
  [/\b(\d+)\s*x\s*(?=\d)/gi, '$1 clips of '],
  [/\b(\d+)\s*x\s+(?=\p{L})/giu, '$1 '],
]

export const inPlainWords = (text: string): string =>
  WORDINGS.reduce((said, [wording, plain]) => said.replace(wording, plain), text)
