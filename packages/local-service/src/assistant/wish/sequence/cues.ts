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
  /** "The order stays as it is" */
  | 'unmoved'
  | 'order'
  | 'rest'

/**
 * Matches nothing at all or any run of these words, each with its own trailing space, so it can
 * stand straight before a preposition. In "all the way down at the end" it takes "all the way down
 * " and leaves "at the end" to what follows.
 */
const NEAR = '(?:(?:right|directly|just|straight|immediately|all the way|up|down|over) )*'
/**
 * Only "at" may go without its article: "at top" fits, "to top" does not, "to the top" does. The
 * match ends in a space, so the word for the place has to follow directly.
 */
const AT = `${NEAR}(?:at|(?:at|to|towards|on|in|into|onto) the) (?:very )?`
/** What several clips are shown as: "the evening" */
const SEVERAL =
  '(?:list|line(?:-?up)?|row|set|queue|series|week|show|programme|program|reel|playlist|day|evening|night|party|event|whole thing)'
/**
 * Optional, and begins with its own space. The cues for the start and the end refuse a following
 * "of", so this must take up the allowed kind first: "at the end of the show" is a place in the
 * order, while "at the end of the film" is refused, as a film is not among the words for several
 * clips.
 */
const LIST = `(?: (?:of|in|on) (?:the|my|our|this|that)(?: whole)? (?:${SEVERAL}|order|lot|bunch|clips|videos))?`
/**
 * Lets a cue take the verb along with the place, as in "the goat is last". The cues for first and
 * last that need one of these also ask for a word before it, so a text that opens with "is the
 * first" does not fit them that way.
 */
const IS = '(?:is|be|as|becomes?|comes?|goes?|being|was|are)'
/**
 * Singular on purpose: patterns that want several write an "s" right behind it, as in "other
 * clips". A word added here therefore needs a plural in plain "s".
 */
export const CLIP = '(?:one|clip|video)'
/** "The first" and "first and last" name clips, and "first 15 seconds" none. */
const NAMING = String.raw`(?<!\b(?:the|my|our|that|his|her|their|its|a|at|very) )(?<!\bfirst (?:and|with|&) )`
/**
 * Stands behind "first" and "last" and refuses them where the next word shows that they count or
 * describe something: "last night", "first two", "first and last". It looks ahead without taking
 * anything, so in "first, the goat" the comma is still there for its own cue.
 */
const COUNTING = String.raw`(?! ?(?:ones?|clips?|videos?|few|two|three|four|five|six|choice|class|time|things?|half|part|minute|seconds?|sentences?|lines?|words?|bit|round|name|day|week|night|month|year|aid|and (?:the )?(?:second|third|last)|\d)\b)`
/**
 * The phrase must be over here: only spaces may come before the end of the text, a punctuation
 * mark, or "and", "then" or "please". So "the goat opens, then the bell" has a cue in "opens", but
 * "the goat opens the door" has none. Nothing is taken, which leaves the comma or the "and" to be
 * read as a cue of its own.
 */
export const ENDING = String.raw`(?=\s*(?:$|[,.;:!?]|(?:and|then|please)\b))`
/**
 * Keeps "start", "begin", "end" and "finish" from being read as verbs behind an article or "at"
 * and "to". "The goat starts" passes, since "goat" stands before the verb, but "a start" does not.
 */
const NOUN = String.raw`(?<!\b(?:the|very|an?|its|at|to) )`
/** But not "the barrel nobody may open" */
const ITSELF = String.raw`(?<!\b(?:nobody|no one|everybody|i|you|we|they|he|she|who|that) (?:\p{L}+ )?)`
/** "Open the show", "kick off the week" */
const WHOLE = `(?:(?:the|my|our|this) (?:whole )?${SEVERAL}|my stor(?:y|ies)|things|it)`
/**
 * What may stand between a verb and "with", or behind the verb alone. "Off" can come on either
 * side of the object, as in "kick off the week" and "start the show off with". Each part brings
 * its own leading space and may be missing, so this is joined to the verb without a space.
 */
const ALL = `(?: off)?(?: ${WHOLE})?(?: off)?`

/** "Make the goat the first", but not "make it like the first" */
const MAKING = String.raw`(?<=\b(?:make|want|have) [^,.;:]{2,40} )(?<!\b(?:and|as|like|than|of|from|with|to|in|on|after|before|by|for|cut|lose|without) )`
/**
 * Always used with a count from `STEPS` and a direction; "place" alone moves nothing.
 */
const STEP = '(?:place|spot|position|step|slot)s?'
/**
 * Words go up to three and digits from 1 to 9, with "a" for "up a place": "up two places" fits,
 * "up four places" does not. The group captures nothing, so a cue tells only the direction, and
 * the number has to be read from the words it matched.
 */
const STEPS = '(?:one|two|three|a|[1-9])'
/**
 * A move without a number, as in "a bit further up". The cues that use it ask for `ENDING` behind
 * it, so "a little later" is a move down at the end of a clause but not in "a little later in the
 * film".
 */
const BIT = '(?:further|slightly|somewhat|(?:a )?(?:little|bit)(?: further)?)'
/** "Before everything else" */
const OTHERS = `(?:every(?:thing|one|body)(?: else)?|all of them|(?:all )?(?:the )?(?:others|rest|other ${CLIP}s))\\b`
/**
 * Needs "the", "my" or "this" before the noun, so "as in my talk" speaks of the order of the
 * recording and "as in a film" does not.
 */
const FILM = '(?:the|my|this) (?:film|video|talk|interview|recording)'
/**
 * A subject with its verb, in the present or the past: "they come", "things happened", "they were
 * said". Behind "the order" this is enough by itself, but behind "as" or "like" the film must be
 * named too, so "as they come" alone does not ask for the order of the film.
 */
const HAPPEN = String.raw`(?:it|they|things|these)(?: all)? (?:happen\w*|c[ao]me|appear\w*|(?:are|were) (?:said|told))`

/** "It deserves the top spot", but not "in the first place" */
const TAKING =
  '(?!in the first )(?:(?:in|into|to|at|on|gets?|takes?|deserves?|has|have) )*(?:the )?(?:very )?'
/**
 * Needs an article, then takes any number of praising words: "would make a really" fails, "makes a
 * great" fits. The noun behind it decides between first and last.
 */
const MAKES =
  '(?:would )?makes? (?:an?|the) (?:(?:better|good|great|nice|perfect|lovely|funny|grand) )*'
/**
 * Takes the rival into the match, so that in "makes a better start than the pram" the pram is not
 * left over as a clip to be placed. It runs up to the next punctuation mark, and an "and" does not
 * stop it.
 */
const THAN = '(?: than [^,.;:!?]+)?'
/**
 * Takes the past as well, so "the order as it was" counts as unmoved. That cue refuses a following
 * "back", "again" or "before", which leaves "the order as it was before" to the cue for the
 * restored order further down the list.
 */
const THEY_STAND = '(?:it|they) (?:is|are|was|were|stand|stood)(?: in)?(?: now)?'

/**
 * Begins at "second", so the place is the index plus two: "third" has index 1 and means place 3.
 * "First" has cues of its own, and the pattern below that joins these words adds it by hand.
 */
export const ORDINALS = 'second third fourth fifth sixth seventh eighth ninth tenth'.split(' ')

/** The first that fits counts. */
export const CUES: [Cue, string][] = [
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
    `up (?:by )?(?:one|1)\\b(?! of\\b)|up ${BIT}${ENDING}|up (?:by )?${STEPS} ${STEP}\\b|${STEPS} ${STEP} (?:up|earlier|forward)\\b|${BIT} (?:up|earlier|higher)${ENDING}`,
  ],
  [
    'down',
    `down (?:by )?(?:one|1)\\b(?! of\\b)|down (?:by )?${STEPS} ${STEP}\\b|${STEPS} ${STEP} (?:down|later|back)\\b|${BIT} (?:down|later|lower)${ENDING}`,
  ],
  ['first', `(?<=[\\p{L}\\d] )(?:${IS} )?first of all${ENDING}`],
  ['first', `${NEAR}(?:before|in front of|ahead of|above) ${OTHERS}`],
  ['last', `${NEAR}(?:after|behind|below) ${OTHERS}`],
  // "The pig makes a better start than the pram"
  ['first', `${MAKES}(?:start|beginning|intro|opener|opening)\\b${THAN}`],
  ['last', `${MAKES}(?:end|ending|finish|finale|closer)\\b${THAN}`],
  ['first', `${TAKING}(?:first|top|opening) (?:spot|place|position|slot)\\b`],
  ['last', `${TAKING}(?:last|final|closing) (?:spot|place|position|slot)\\b`],
  [
    'beforeLast',
    `(?:${IS} )?(?:(?:as|in|at) )?(?:the )?(?:second (?:(?:to|from) (?:the )?)?last|next to last|last but one|penultimate)(?: (?:${CLIP}|place|position|spot))?${ENDING}`,
  ],
  ['beforeLast', `${NEAR}before the (?:very )?end${ENDING}`],
  ['middle', `(?:somewhere |anywhere )?${AT}(?:middle|centre|center)\\b(?! of\\b)`],
  ['first', `${AT}(?:top|start|beginning|front(?: row)?|head)${LIST}\\b(?! of\\b)`],
  ['last', `${AT}(?:end|bottom|back|finish|close)${LIST}\\b(?! of\\b)`],
  [
    'first',
    `(?:(?<=\\S )${IS}|as) (?:(?:an?|the) )?(?:(?:very|good|better|great|perfect|nice) )*(?:first|opener|opening)(?: ${CLIP})?\\b${COUNTING}`,
  ],
  [
    'last',
    `(?:(?<=\\S )${IS}|as) (?:(?:an?|the) )?(?:(?:very|good|better|great|perfect|nice|grand) )*(?:last|finale|closer)(?: ${CLIP})?\\b${COUNTING}`,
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
  // "And that should open it", "could the goat maybe open the evening?"
  [
    'first',
    `(?<=\\b(?:should|must|could|can|will|to|may|maybe|perhaps) )(?:open|start|begin|lead|kick off) ${WHOLE}${ENDING}`,
  ],
  ['first', `(?<=\\S )kicks?${ALL}${ENDING}`],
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
    'unmoved',
    `(?:(?:keep|leave|stay|all|them|in) )*(?:(?:the|their|this|that|same|list) )*order (?:(?:(?:can|should|to) )?(?:stays?|remains?|unchanged)\\b(?: (?:as|like|how) ${THEY_STAND})?|(?:(?:exactly|just) )?(?:as|like|how|that)? ?${THEY_STAND}(?! (?:back|again|before)\\b))`,
  ],
  [
    'unmoved',
    `(?:keep|leave|stay)(?: (?:them|all|it))* (?:in )?(?:(?:the|their|this|that|same) )+order${ENDING}`,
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
    `(?:all )?(?:the )?(?:rest|others|other ${CLIP}s|remaining(?: ${CLIP}s)?|everything else)(?: (?:can|should|all|just|to|stays?|staying|keeps?|remains?|follows?|comes?|goes|be|is|are|left|leave|as|like|how|where|in|between|behind|after|that|unchanged|moves?|moving|shifts?|slides?|up|down|along|accordingly|the|same|order|before|they|it|was|were|way|planned|usual))*(?:${ENDING}|(?= (?:in reverse|backwards|the other way)\\b))`,
  ],
]
