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
  /\b(?:(?:stay|keep|steer) (?:away|clear) (?:from|of)|(?:hold back|go easy) on|(?:hold|spare (?:me|us))(?= the\b)|(?:i|we)(?:'m| am|'re| are| do)(?:n't| not) (?:really |that |particularly )?(?:need|interested in|care about|a fan of|into)) /gi
const EXCLUDED = /\b((?:(?:the|any|all) )?[\p{L}-]+) (?:excluded|omitted|excepted|aside)\b/giu

/** "We're not allowed to show politics", "I'm sick of it", "hands off the bees" */
const SHUNNED =
  /\b(?:(?:i|we)(?:'m| am|'re| are) (?:not allowed to (?:show|mention|talk about)|(?:so )?(?:sick(?: and tired)? of|tired of|fed up with))|(?:i|we)(?:'ve| have)? had enough of|(?:i|we) (?:can|could) (?:do|live) without|(?:let's not|don't) (?:touch|go near|get into)|hands off) (?!\w+ing\b)/gi
/** "I don't need any more clips" */
const ENOUGH =
  /\b(?:(?:i|we) )?(?:don't|do not|won't) (?:need|want|make|do|cut|create) (?:any )?(?:more|further|other|new|additional)(?: ones| clips| shorts| reels| videos)?(?=\s*(?:$|[,.;!]|now\b|please\b))/gi

/** "Where the divorce isn't mentioned", "make sure the bread isn't in it" */
const UNSEEN =
  /\b(?:where|as long as|make sure(?: that)?|provided(?: that)?) ((?:the|my|our|any|his|her) \S+) (?:isn't|is not|aren't|are not|doesn't|does not|don't|never) (?:mentioned|included|shown|seen|discussed|appears?|comes? up|in (?:it|there|them))\b/gi

const NAMED_FORMS = 'clips?|shorts?|reels?|videos?|tiktoks?|teasers?|stories|moments?'

const WORDINGS: [RegExp, string][] = [
  [/\b(more|other|different|new) (?:versions?|variations?|options)\b/gi, '$1 clips'],
  [POLITE, 'can you'],
  [/^\s*(no|nope|nah) (\d+)\s*$/i, '$1, $2'],
  [AND_SO_ON, ''],
  [TOO_MANY, '$1'],
  [EXCEPT, 'except'],
  [ENOUGH, 'no more clips'],
  [AVOID, 'avoid '],
  [SHUNNED, 'avoid '],
  [/\b((?:every|any)thing) bar\b/gi, '$1 except'],
  [/\bany (?:topic|subject|story) but\b/gi, 'anything but'],
  [/\bno (?:mention|word|talk) (?:of|about) /gi, 'nothing about '],
  [/\ba (?:single )?word about\b/gi, 'anything about'],
  [/\b(any|no)thing (?=(?:political|religious|medical|financial|legal)\b)/gi, '$1thing about '],
  // "…, politics? Rather not"
  [
    /(?<=[,.;]\s+)([\p{L}-]+)\? (?:please |rather |better )?(?:no|not|nah|nope|never)(?=\s*(?:$|[,.!]))/giu,
    'without $1',
  ],
  // "One a day, Monday to Friday"
  [/,? \(?mon(?:day)? (?:to|till|until|through) (?:fri|sat|sun)(?:day|urday)?\b\)?/gi, ''],
  [EXCLUDED, 'without $1'],
  [UNSEEN, 'without $1'],
  // "The divorce is off the table", "kids: no"
  [
    /\b((?:(?:the|my) (?:\S+ )?)?\S+) (?:(?:is|are) (?:off the table|off limits|taboo|a no[- ]go)|(?:isn't|is not|aren't|are not) (?:suitable|appropriate|welcome|wanted))\b/gi,
    'without $1',
  ],
  [/\b((?:(?:the|my) )?[\p{L}-]+): no(?=\s*(?:$|[,.!]))/giu, 'without $1'],
  [/\banything goes\b/gi, 'anything'],
  // "The divorce? Please no."
  [/\b((?:the|my) \S+)\? (?:please )?(?:no|not|never)(?=\s*(?:$|[,.!]))/gi, 'without $1'],
  // "30 seconds is the limit", "minimum length 20 seconds"
  [/ (?:is|are) the (?:limit|max(?:imum)?)\b/gi, ' max'],
  [/\b(min|max)(?:imum)? (?:length|duration)(?: of| is|:)?(?= )/gi, '$1'],
  [
    /\b(?:each|they|all|every one) (?:has|have|needs?) to (?:stay|be|go) (?=(?:below|under|over|at)\b)/gi,
    '',
  ],
  [SWAP, 'forget $1, do '],
  [/\bno (?:way|need for)\b/gi, 'no'],
  [/\b(?:under no circumstances|on no account|in no case|by no means)\b/gi, 'never'],
  // "Yes to the dog, no to the cat", "the dog yes, the cat no"
  [/\bno to (?=(?:the|my|any|all)\b)/gi, 'without '],
  [/\b((?:the|my) \S+) no(?=\s*(?:$|[,.;!]))/gi, 'without $1'],
  [/\b(?:whatever (?:works|you like|you think)|surprise me)\b/gi, 'any clips'],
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
  [/(?<!\b(?:m|mins?|minutes?)\s+)\b(\d+)\s+(?:max(?:imum)?|tops)\b/gi, '$1'],
  [/\b(\d+)\s*x\s*(?=\d)/gi, '$1 clips of '],
  [new RegExp(String.raw`\b(\d+)\s*x\s+(?=(?:\S+ ){0,2}(?:${NAMED_FORMS})\b)`, 'gi'), '$1 '],
  [/\b(\d+)\s*x\s+(?=\p{L})/giu, '$1 clip about '],
  // "A long one and a short one"
  [/\ban? (\S+) one (?:and|plus|&) an? (\S+) one\b/gi, 'two clips, one $1 and one $2'],
  // "The talk in one piece", "the interview in full length"
  [
    /\b(the|my|our) (?:(?:whole|entire|full|complete) )?(\S+) in (?:one piece|full(?: length)?)\b/gi,
    '$1 whole $2',
  ],
  // "Cut out whenever we're both silent", "remove the parts where nobody talks"
  [
    /(?<=\b(?:cut|remove|delete|trim|take|skip|drop|without)\b[^,.;]{0,25} )(?:whenever|when|where) [^,.;]*\b(?:silent|quiet|(?:nobody|no one) (?:speaks|talks))(?=\s*(?:$|[,.;!?]|and\b))/gi,
    'the silences',
  ],
  // "Make the colours a bit warmer"
  [
    /\b(?:the|its) colou?rs (?:(?:a (?:little |tiny )?bit|a little|slightly|much|more) )?(\w+er)\b/gi,
    '$1 colours',
  ],
  [/ (?:(?:running|playing|to run|to play) )?(?:on|in) (?:a loop|repeat)\b/gi, ''],
  // "The most ridiculous thing he says"
  [/\b(the (?:most \S+|\S+est|best)) thing\b/gi, '$1 moment'],
  [/\b(start|begin|open|end) (?:right|straight|directly|immediately) with\b/gi, '$1 with'],
  // "One a day"
  [/(?<=\b(?:\d+|one|two|three|clips?|shorts?|reels?|videos?) )a (day|week|month)\b/gi, 'per $1'],
  // "8 minutes is too long. 3 would be good"
  [
    /\b\d+ (seconds|minutes) (?:is|are) (?:way |far |much )?too (?:long|short)[.,;]? (\d+) (?:would|will|is)\b/gi,
    'to $2 $1 is',
  ],
  [/\b\d+ (?:seconds|minutes) (?:is|are) (?:way |far |much )?too (long|short)\b/gi, 'too $1'],
]

export const inPlainWords = (text: string): string =>
  WORDINGS.reduce((said, [wording, plain]) => said.replace(wording, plain), text)
