/** What people want done to one result, by the tool that does it. */
export type ResultTool = 'adjust' | 'captions' | 'delete' | 'framing' | 'hook'

const IT = String.raw`(?:it|this|that|them|these|those|(?:the|this|that) (?:\p{L}+ )?(?:one|clip|short|reel|video|teaser|summary)|(?:clip|number|nr) \d)`
const WRONG = String.raw`typos?|wrong|mistakes?|misspel\p{L}*|spel\p{L}*|another|different|new|better|other|change|rewrite|rename|correct`

const TOOLS: [ResultTool, RegExp][] = [
  [
    'delete',
    new RegExp(
      String.raw`^\W*(?:(?:please|can you|could you|just|ok|no|then)[\s,]+)*(?:delete|remove|bin|throw away|get rid of) ${IT}\W*(?:please|pls|thanks)?\W*$`,
      'iu',
    ),
  ],
  [
    'hook',
    new RegExp(
      String.raw`\b(?:${WRONG})\b[^.!?]*\b(?:headline|title|heading)\b|\b(?:headline|title|heading)\b[^.!?]*\b(?:${WRONG})\b`,
      'iu',
    ),
  ],
  [
    'captions',
    /\b(?:captions?|subtitles?|subs)\b[^.!?]*\b(?:typos?|wrong|misspel\p{L}*|spel\p{L}*|bigger|smaller|larger|colou?r|font|higher|lower|cover|hide|remove|off)\b|\b(?:bigger|smaller|larger|hide|remove|correct|fix|move)\b[^.!?]*\b(?:captions?|subtitles?|subs)\b/iu,
  ],
  [
    'framing',
    /\b(?:face|head|speaker|he|she|him|her|i'm|we're)\b[^.!?]*\b(?:cut off|out of (?:the )?(?:frame|picture|view)|(?:not|isn't|aren't) (?:in|visible)|half visible|off[- ]cent(?:re|er))\b|\bzoom(?:ed)? (?:in|out)\b/i,
  ],
  [
    'adjust',
    /\b(?:ends?|stops?|starts?|begins?|cuts? off|breaks? off)\b[^.!?]{0,20}\b(?:(?:too|so|a bit) (?:early|late|soon)|abruptly|suddenly|mid[- ]\p{L}+|in the middle)\b|\b(?:cut|remove|drop|take out|lose) (?:the|her|his|that|my) (?:very )?(?:first|last|opening|final) (?:sentence|words?|line|question)\b/iu,
  ],
]

/** "3 clips with other titles", "another one about the oven" */
const NEW_ONES =
  /\b(?:\d+|two|three|four|five|some|a few|more|other) (?:\p{L}+ )?(?:clips|shorts|reels|ones|videos|moments)\b|\banother (?:clip|short|reel|one|video|moment|teaser|summary)\b|\b(?:make|cut|create|get|give me|i want|i need)\b[^.!?]{0,12}\ba (?:teaser|summary)\b|^\W*(?:\d+|two|three|some|a few) more\b/iu

/** Whether something is to be made, and not to be done to what is there. */
export const wantsNewResults = (text: string): boolean => NEW_ONES.test(text)

export const toolFor = (text: string): ResultTool | undefined =>
  wantsNewResults(text) ? undefined : TOOLS.find(([, words]) => words.test(text))?.[0]
