/** What some words say of the order in which clips stand */
export type Cue =
  | 'first'
  | 'last'
  | 'middle'
  /** "Second to last" */
  | 'beforeLast'
  /** "One place up" */
  | 'up'
  | 'down'
  /** "Start with": it may be said of a clip, too. */
  | 'opening'
  | 'closing'
  | 'before'
  | 'after'
  | 'between'
  | 'next'
  | 'and'
  | 'comma'
  | 'swap'
  /** "The other way round" */
  | 'round'
  | 'turn'
  /** "Alternating" */
  | 'alternate'
  /** "As they come in the film" */
  | 'filmed'
  /** "From short to long" */
  | 'shortFirst'
  | 'longFirst'
  /** "Back to the old order" */
  | 'restored'
  | 'order'
  | 'rest'

export type Token =
  | { is: Cue; text: string }
  /** "Number 2": the clip that stands there, or with `isOfPlace` where another one is to stand; "2." comes before what it numbers. */
  | { is: 'number'; text: string; isOfPlace: boolean; isNumbering: boolean }
  /** They may name clips. */
  | { is: 'words'; text: string }

const NEAR = '(?:(?:right|directly|just|straight|immediately|all the way|up|down|over) )*'
const AT = `${NEAR}(?:at|(?:at|to|towards|on|in|into|onto) the) (?:very )?`
const LIST =
  '(?: (?:of|in|on) (?:the|my|our|this|that)(?: whole)? (?:list|line|order|row|set|lot|queue|series|bunch|clips|videos|week))?'
const IS = '(?:is|be|as|becomes?|comes?|goes?|being|was|are)'
const CLIP = '(?:one|clip|video)'
/** "The first" and "first and last" name clips, and "first 15 seconds" none. */
const NAMING = String.raw`(?<!\b(?:the|my|our|that|his|her|their|its|a|at|very) )(?<!\bfirst (?:and|with|&) )`
const COUNTING = String.raw`(?! ?(?:ones?|clips?|videos?|few|two|three|four|five|six|choice|class|time|things?|half|part|minute|seconds?|sentences?|lines?|words?|bit|round|name|day|week|night|month|year|aid|and (?:the )?(?:second|third|last)|\d)\b)`
const ENDING = String.raw`(?=\s*(?:$|[,.;:!?]|(?:and|then|please)\b))`
const NOUN = String.raw`(?<!\b(?:the|very|an?|its|at|to) )`
/** But not "the barrel nobody may open" */
const ITSELF = String.raw`(?<!\b(?:nobody|no one|everybody|i|you|we|they|he|she|who|that) (?:\p{L}+ )?)`
/** "Open the show", "kick off the week" */
const WHOLE =
  '(?:(?:the|my|our|this) (?:list|set|series|week|show|programme|program|reel|line-?up|whole thing)|things|it)'
const ALL = `(?: ${WHOLE})?(?: off)?`

/** "Make the goat the first", but not "make it like the first" */
const MAKING = String.raw`(?<=\b(?:make|want|have) [^,.;:]{2,40} )(?<!\b(?:and|as|like|than|of|from|with|to|in|on|after|before|by|for|cut|lose|without) )`
const STEP = '(?:place|spot|position|step|slot)s?'
const STEPS = '(?:one|two|three|a|[1-9])'
const BIT = '(?:further|slightly|somewhat|(?:a )?(?:little|bit)(?: further)?)'
const FILM = '(?:the|my|this) (?:film|video|talk|interview|recording)'
const HAPPEN = String.raw`(?:it|they|things|these)(?: all)? (?:happen\w*|c[ao]me|appear\w*|(?:are|were) (?:said|told))`

const ORDINALS = 'second third fourth fifth sixth seventh eighth ninth tenth'.split(' ')

/** The first that fits counts. */
const CUES: [Cue, string][] = [
  ['comma', String.raw`[,;()/]+|[:–—⏎-]+(?=\s|$)|(?<=\d)[–-](?=\d)`],
  // "The goat first and the hail after"
  ['comma', `(?:after|behind)${ENDING}|${NEAR}(?:next to each other|side by side)\\b`],
  ['next', '(?:and )?(?:then|next(?! to)|afterwards|followed by)\\b|->|→|=>|>'],
  [
    'next',
    '(?:and )?(?:after|behind|under|below) (?:that|this|it|them|him|her)\\b(?! (?:one|clip))',
  ],
  ['and', String.raw`&|\+|(?:and|plus|n|but)\b`],
  [
    'up',
    `up (?:by )?(?:one|1)\\b(?! of\\b)|up (?:by )?${STEPS} ${STEP}\\b|${STEPS} ${STEP} (?:up|earlier|forward)\\b|${BIT} (?:up|earlier|higher)${ENDING}`,
  ],
  [
    'down',
    `down (?:by )?(?:one|1)\\b(?! of\\b)|down (?:by )?${STEPS} ${STEP}\\b|${STEPS} ${STEP} (?:down|later|back)\\b|${BIT} (?:down|later|lower)${ENDING}`,
  ],
  ['first', `(?<=[\\p{L}\\d] )(?:${IS} )?first of all${ENDING}`],
  [
    'beforeLast',
    `(?:${IS} )?(?:(?:as|in|at) )?(?:the )?(?:second (?:(?:to|from) (?:the )?)?last|next to last|last but one|penultimate)(?: (?:${CLIP}|place|position|spot))?${ENDING}`,
  ],
  ['middle', `${AT}(?:middle|centre|center)\\b(?! of\\b)`],
  ['first', `${AT}(?:top|start|beginning|front|head)${LIST}\\b(?! of\\b)`],
  ['last', `${AT}(?:end|bottom|back|finish|close)${LIST}\\b(?! of\\b)`],
  [
    'first',
    `(?<=\\S )${IS} (?:(?:an?|the) )?(?:(?:very|good|better|great|perfect|nice) )*(?:first|opener|opening)(?: ${CLIP})?\\b${COUNTING}`,
  ],
  [
    'last',
    `(?<=\\S )${IS} (?:(?:an?|the) )?(?:(?:very|good|better|great|perfect|nice|grand) )*(?:last|finale|closer)(?: ${CLIP})?\\b${COUNTING}`,
  ],
  ['first', `${MAKING}the (?:very )?(?:first|opener)(?: ${CLIP})?\\b${COUNTING}`],
  ['last', `${MAKING}the (?:very )?(?:last|closer|finale)(?: ${CLIP})?\\b${COUNTING}`],
  // "Put that first", but not "that first one"
  ['first', `(?<=\\b(?:put|have|show|move|bring|want|with) that )first${ENDING}`],
  ['last', `(?<=\\b(?:put|have|show|move|bring|want|with) that )last${ENDING}`],
  ['first', `${NAMING}(?:first(?:ly)?|(?:up|in) front(?! of)|on top)\\b${COUNTING}`],
  ['last', `${NAMING}(?:last(?:ly)?|finally)\\b${COUNTING}`],
  ['opening', `(?:start|begin|open|lead|kick)(?:s|ing)?${ALL} with\\b`],
  ['closing', `(?:end|finish|close|wrap up)(?:s|ing)?${ALL} (?:with|on)\\b`],
  [
    'first',
    `(?:${NOUN}(?:starts?|begins?)|(?<!\\b(?:the|very|an?|its) )${ITSELF}(?:opens?|leads?))${ALL}${ENDING}`,
  ],
  [
    'last',
    `(?:${NOUN}(?:ends?|finish(?:es)?)|(?<!\\b(?:the|very|an?|its) )closes?)${ALL}${ENDING}`,
  ],
  // "And that should open it"
  [
    'first',
    `(?<=\\b(?:should|must|could|can|will|to) )(?:open|start|begin|lead|kick off) ${WHOLE}${ENDING}`,
  ],
  ['between', '(?:in )?between\\b'],
  ['before', `${NEAR}(?:before|in front of|ahead of|above)\\b`],
  ['after', `${NEAR}(?:after|behind|below|beneath|underneath|next to)\\b`],
  [
    'swap',
    '(?:swap|switch|exchange|trade|flip)(?:p?ed|p?ing|es|s)?\\b(?: (?:the )?(?:places?|positions?|spots?|round|around|over)\\b)?(?: of\\b)?',
  ],
  [
    'round',
    '(?:change places|(?:the )?(?:other|opposite|wrong) way (?:a?round|about)|vice versa)\\b',
  ],
  [
    'restored',
    `(?:(?:back to|undo|restore|i want|bring back) )?the (?:(?:old|previous|original|earlier|initial) (?:list )?order|(?:list )?order (?:back )?(?:as|how|like|to (?:what|how)) it was)(?: (?:back|again|before))?\\b|(?:undo|restore) the (?:list )?order\\b|(?:i (?:liked|preferred) )?the order (?:from |was )?(?:better )?before(?: better)?${ENDING}`,
  ],
  [
    'shortFirst',
    `(?:from )?(?:the )?short(?:est)? to (?:the )?long(?:est)?\\b|(?:by|in order of) length\\b`,
  ],
  ['longFirst', `(?:from )?(?:the )?long(?:est)? to (?:the )?short(?:est)?\\b`],
  [
    'filmed',
    `(?:in )?(?:chronological(?:ly)?(?: order)?|the order (?:of|from) ${FILM}|the (?:same )?order (?:in which |that |how )?${HAPPEN}(?: in ${FILM})?|(?:as|like) (?:${HAPPEN} )?in ${FILM})\\b`,
  ],
  [
    'turn',
    String.raw`(?:in )?(?:the )?(?:revers\w+|backwards|opposite)(?: (?:the|their|its|that))?(?: (?:whole )?(?:order|list))?\b`,
  ],
  [
    'order',
    '(?:(?:in|about|for) )?(?:(?:the|this|that|my|our|following|right|correct|new|same|exact) )*(?:order|sequence|line-?up)\\b(?: (?:for [^,.:;]{2,25}(?=:)|for the week|now|again|please|is|should be|would be|as follows|like this|i want|i need)\\b)*',
  ],
  ['order', '(?:re)?(?:sort|arrange|order)(?: (?:them|these|those|the clips|all)\\b)?'],
  [
    'alternate',
    '(?:alternat(?:e|ing|ely)|tak(?:e|ing) turns)\\b(?: (?:between|them|these|those|all|the (?:two |three )?(?:clips|films|videos|talks|shapes))\\b)*',
  ],
  ['rest', `not (?:before|after|behind|the other way (?:a?round))${ENDING}`],
  [
    'rest',
    `(?:and )?(?:not|instead of|rather than) (?:${AT}|(?:at|as|to|in) )?(?:the )?(?:(?:number|place|position) )?(?:first|last|end|top|bottom|start|beginning|middle|\\d+|${ORDINALS.join('|')})${ENDING}`,
  ],
  [
    'rest',
    `(?:all )?(?:the )?(?:rest|others|other ${CLIP}s|remaining(?: ${CLIP}s)?|everything else)(?: (?:can|should|all|just|to|stays?|staying|keeps?|remains?|follows?|comes?|goes|be|is|are|left|leave|as|like|how|where|in|behind|after|that|unchanged|the|same|order|before|they|it|is|was|were|way|planned|usual))*(?:${ENDING}|(?= (?:in reverse|backwards|the other way)\\b))`,
  ],
]
const SCANNED = CUES.map(([is, source]) => ({ is, pattern: new RegExp(source, 'iuy') }))

const COUNT = String.raw`1?\d|two|three|four|five|six|seven|eight|nine|ten`
/** But not "2 more" and "16:9" */
const ALONE = String.raw`\b(?! ?(?:s|secs?|seconds?|min\w*|x|%|×|more|stories|clips|videos|others?|of|new)\b|[:.]\d)`
const CALLED = `(?<noun>numbers?|no\\.?|nr\\.?|clips?|videos?|#|place|position|spot|slot) ?(?:one|${COUNT})`
const DIGITS = String.raw`(?<![\d:.]|\b(?:of|from|in|about|the|all|these|those|only|just|both) )1?\d|1?\d(?:st|nd|rd|th)`
const IN_WORDS = `(?<!\\ba )(?:${ORDINALS.join('|')})(?= (?:place|position|spot|slot|one|clip)\\b|${ENDING}| (?:is|should))`
const NUMBERING = String.raw`[.):=](?= )| (?:is|should be)(?= (?!(?:first|last|number|called|named|titled|to|too|so|not|a|better)\b|\d))`
const NUMBER = new RegExp(
  `(?<at>(?:(?:to|at|in|on|into|as|is|be|=) )*)(?:the )?(?:${CALLED}|${DIGITS}|${IN_WORDS})${ALONE}(?: (?:place|position|spot|slot|${CLIP})\\b)?(?<numbering>${NUMBERING})?`,
  'iuy',
)
/** "The first two", "last 3", "those two" */
const COUNTED = new RegExp(
  String.raw`(?:(?:the |my |our )?(?:first|last|top|bottom|other)|th[eo]se) (?:${COUNT}|few)(?: (?:ones|clips|videos))?${ALONE}`,
  'iuy',
)
const QUOTED = /"[^"]+"|(?<![\p{L}\p{N}])['‘](?:[^'’]|['’](?=\p{L}))+['’](?![\p{L}\p{N}])/uy
const WORD = /[^\s,;:()/"]+/uy

function tokenAt(text: string, at: number): Token {
  const found = (pattern: RegExp): RegExpExecArray | null => {
    pattern.lastIndex = at
    return pattern.exec(text)
  }
  const [name] = found(QUOTED) ?? found(COUNTED) ?? []
  if (name) return { is: 'words', text: name }
  const number = found(NUMBER)
  if (number) {
    const { at: placing, noun = '', numbering } = number.groups!
    const isOfPlace = placing !== '' || /^(?:place|position|spot|slot)$/i.test(noun)
    return { is: 'number', text: number[0], isOfPlace, isNumbering: numbering !== undefined }
  }
  for (const { is, pattern } of SCANNED) {
    const [words] = found(pattern) ?? []
    if (words) return { is, text: words }
  }
  return { is: 'words', text: found(WORD)?.[0] ?? text[at]! }
}

/** Whether a text may tell an order, however it names clips */
export const tellsOrder = (text: string): boolean =>
  tokensIn(text).some((token) =>
    token.is === 'number'
      ? token.isOfPlace || token.isNumbering || /^\p{L}+$/u.test(token.text)
      : !/^(?:words|comma|and|next|rest)$/.test(token.is),
  )

/** "1. the goat 2. the hail" */
export const numbersPlaces = (text: string): boolean =>
  tokensIn(text).some((token) => token.is === 'number' && token.isNumbering)

/** A text cut into what it says of an order, and what may name clips between that */
export function tokensIn(text: string): Token[] {
  const tokens: Token[] = []
  let at = 0
  while (at < text.length) {
    const [space = ''] = /^\s*/.exec(text.slice(at))!
    at += space.length
    if (at >= text.length) break
    const token = tokenAt(text, at)
    at += token.text.length
    const last = tokens.at(-1)
    if (
      token.is === 'words' &&
      last?.is === 'words' &&
      !/^["'‘]|["'’]$/.test(last.text + token.text)
    )
      last.text += ` ${token.text}`
    else tokens.push(token)
  }
  return tokens
}
