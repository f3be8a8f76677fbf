/** "Cut out all the long pauses", and how else people say it. */
const without = (things: string): RegExp =>
  new RegExp(
    String.raw`\b(?:remov\w+|cut(?:ting)?(?: out)?|tak\w+ out|leav\w+ out|delet\w+|trim\w*|los\w+|skip\w*|get(?:ting)? rid of|eliminat\w+|without|no)\s+` +
      String.raw`(?:(?:all|the|my|any|long|awkward|empty|of|those|these|her|his|their|pauses|silences|bad|repeated|takes|retakes|mistakes|and)\s+)*(?:${things})\b`,
    'gi',
  )
const PAUSELESS = without('pauses?|silences?|silent (?:bits|parts|moments)|dead air|gaps?')
const RETAKELESS = without(
  '(?:bad|repeated|failed|wrong|spoilt|botched) (?:takes?|tries|attempts|sentences|parts)|retakes|false starts|mistakes|repetitions|stumbles',
)
/** So the application asks for it in its other languages. */
const RETAKELESS_ELSEWHERE = /tomas malas|prises ratées|riprese sbagliate|tomadas ruins/i

const IT = '(?:it|this|that|(?:the|my|this) (?:video|film|talk|recording|episode))'
const SUMMARY = new RegExp(
  String.raw`\b(?:summar(?:y|ies|i[sz]e\w*)|recaps?|in a nutshell|key points|main points|sum up|sum ${IT} up|condense ${IT})`,
  'i',
)
/** Said of a whole video, this asks for a summary too. */
const SHORTENING = new RegExp(
  String.raw`\b(?:make ${IT} (?:\w+ ){0,2}?shorter|shorten ${IT}|${IT}(?:'s| is) too long|` +
    String.raw`(?:cut|trim|boil|turn) ${IT} (?:down )?(?:in)?to (?:an? |about )?(?:\d|half|one|minute|the))|^shorter\b`,
  'i',
)
const CLIP = /\b(?:clip|short|reel)\b/i
const SEVERAL_CLIPS = /\b(?:clips|shorts|reels)\b/i

const CUTAWAY = String.raw`\b(?:b-?\s?rolls?|cut-?aways?|inserts?|overlays?)\b`
/** "And use the short one as b-roll" */
const CUTAWAY_WISH = new RegExp(
  String.raw`\b(?:use|using|put|show|add|with|take|lay)\b[^.,;:\n]*?${CUTAWAY}`,
  'gi',
)

/** "Remove the part about politics", "not about dogs" */
const UNWANTED =
  /\b(?:remov\w+|delet\w+|skip\w*|leav\w+ out|get rid of|without)\s+(?:\w+\s+){0,2}?(?:parts?|bits?|sections?|scenes?|moments?)\b[^.,;:!?\n]*|(?:\bnot(?:hing)?|n['’]t) (?:(?:talk|speak) )?about\b[^.,;:!?\n]*|,\s*(?:but )?not\b[^.,;:!?\n]*/gi

export const withoutUnwanted = (request: string): string => request.replace(UNWANTED, ', ')

/** Said of a video that is to lie over another one. */
export const wantsCutaway = (request: string): boolean => new RegExp(CUTAWAY, 'i').test(request)

export const wantsNoPauses = (request: string): boolean => request.search(PAUSELESS) >= 0

/** Of what somebody said more than once, only the last time is to stay. */
export const wantsNoRetakes = (request: string): boolean =>
  request.search(RETAKELESS) >= 0 || RETAKELESS_ELSEWHERE.test(request)

export const namesSummary = (request: string): boolean =>
  SUMMARY.test(request) && !SEVERAL_CLIPS.test(request)

/** One clip that is put together from all parts of a video. */
export const wantsSummary = (request: string): boolean =>
  namesSummary(request) ||
  (SHORTENING.test(request) && !CLIP.test(request) && !SEVERAL_CLIPS.test(request))

/** Their words name nothing that is to be heard. */
export const withoutForms = (request: string): string =>
  [
    PAUSELESS,
    RETAKELESS,
    CUTAWAY_WISH,
    new RegExp(SUMMARY, 'gi'),
    new RegExp(SHORTENING, 'gi'),
  ].reduce((text, form) => text.replace(form, ', '), request)
