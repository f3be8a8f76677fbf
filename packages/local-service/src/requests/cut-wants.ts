/** What a message wants of the sentences that a piece of it speaks of */
export type CutWant = 'start' | 'end' | 'in' | 'out' | 'lacking' | 'only'

/** Stands for each letter of a quote, in which nothing is ordered */
export const SAID = '\u{E000}'

/** "Where they start bickering" and "the end with the price" order no edge, and neither does "that would stop". */
const ORDERED = String.raw`(?<!\b(?:the|an?|its|at|very|they|he|she|we|who|people|would)\s)`
/** Where something is, in the words of the film */
const AT_QUOTE = String.raw`(?= (?:with|at|on|from|when|where|after|before) ["“'‘]?${SAID})`
/** "It ends with the checklist" tells how it is, but not "make sure that it ends there", or whoever quotes the end. */
const edgeVerb = (verbs: string): string =>
  String.raw`${ORDERED}(?:${verbs})\b|(?:${verbs})ing\b(?= (?:with|at|on|from|when|where|after|before)\b)|` +
  String.raw`(?:${verbs})s\b${AT_QUOTE}|` +
  String.raw`(?<=\b(?:so|sure|that|until|if) (?:that )?(?:it|they)\s)(?:${verbs})s\b`
const shouldBe = (place: string): string =>
  String.raw`${place} (?:sentence|line|words?) (?:should|must|has to|needs to) be\b`
const START = String.raw`${edgeVerb('start|begin')}|open(?:ing)? (?:with|on|at)\b|${shouldBe('first')}`
const END = String.raw`${edgeVerb('end|stop|finish')}|${shouldBe('last')}|(?:until|till?|up to|as far as)\b`
const NOT = String.raw`(?:without|w\/o|than|instead of|not(?! be\b)|except)\b`
const FROM = String.raw`from\b(?=.*\b(?:to|until|till)\b)`

export const BREAK = new RegExp(
  [
    String.raw`(?<stop>[.?!;\n]+)(?=\s|$)`,
    String.raw`[,:](?=\s)`,
    String.raw`\s[-–—]+(?=\s)`,
    String.raw`\s(?<and>and|n|&|\+|plus|or)(?=\s)`,
    String.raw`\s(?:but|then)(?=\s)`,
    String.raw`\s(?=${START}|${END}|(?:before|after)\b|${NOT})`,
    String.raw`(?<=\b(?:only|just|clip|story|one|be|go|run|show))\s(?=${FROM})`,
    String.raw`(?<=\bfrom\b(?:(?!\b(?:until|till)\b).)*)\s(?=to\b)`,
  ].join('|'),
  'giu',
)
export const AT_START = new RegExp(String.raw`^[\s_]*(?:${START}|${FROM})`, 'iu')
const AT_END = new RegExp(String.raw`^[\s_]*(?:${END})`, 'iu')

export const WANTS: [CutWant, RegExp][] = [
  ['end', AT_END],
  ['end', /\b(?:should|must) be (?:the|its) (?:very )?(?:end|last)\b/i],
  ['start', /\b(?:should|must) be (?:the|its) (?:very )?(?:start|beginning|first)\b/i],
  // "You cut where she finds it" tells what isn't there any more.
  [
    'lacking',
    new RegExp(
      [
        String.raw`\b(?:missing|gone|lost|lacks?|forgot(?:ten)?|(?:left|leaves) out|still no|where (?:did|has|have))\b`,
        String.raw`\bmiss(?:es)? (?:its|the|his|her|their) (?:\w+ )?(?:sentence|line|words?|end|ending|punch ?line|beginning|start)\b`,
        String.raw`\b(?:is|are|was|were|been|gets?|got|still) cut\b`,
        String.raw`(?<!\b(?:can|could|would|will|if|when) )\byou(?:['’]?ve)? (?:cut|dropped|lost|removed|left|took)\b`,
        String.raw`\b(?:doesn|hasn|isn|aren)['’]?t (?:have|got|in|there)\b(?! to\b)`,
      ].join('|'),
      'i',
    ),
  ],
  [
    'in',
    /(?:\bnot?|n['’]?t|\bnever)\b(?: \w+)? (?:cut|drop|remove|lose|take|leave out|delete)\b|\bwithout (?:cutting|dropping|removing|losing|taking|leaving out|deleting)\b/i,
  ],
  ['out', /(?:n['’]?t|\bnot) (?:be )?(?:want|need|like|belong|fit|matter|look|mention)\w*/i],
  [
    'in',
    /\b(?:keep|add|put|include|restore|bring|back)\b|\b(?:leave|stay|go|come|be) (?:\w+ )?in\b|\bin(?: (?:it|there|too|again|as well|instead|please|pls))*[^\w\uE000]*$/i,
  ],
  [
    'out',
    /\b(?:without|w\/o|than|instead of|except|drop|lo{1,2}se|remov\w*|delet\w*|skip\w*|cut|trim|bin|scrap|rid)\b|^\s*(?:not|no)\b|\b(?:take|leave|get|come|go|stay|throw|kick|chuck|toss|strike)\b.*\b(?:out|off|away)\b|\b(?:out|off)[^\w\uE000]*$|\b(?:can|could|must|should|may|has to|have to|needs? to) (?:\w+ ){0,3}?go\b(?! (?:in|on|back|to|until|till)\b)/i,
  ],
  ['in', /\b(?:have|has|wants?|needs?|with|w|rather|(?:should|must|could|has to) (?:\w+ )?say)\b/i],
]
