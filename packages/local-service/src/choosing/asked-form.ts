/** "Cut out all the long pauses", and how else people say it. */
const without = (things: string): RegExp =>
  new RegExp(
    String.raw`\b(?:remov\w+|cut(?:ting)?(?: out)?|tak\w+ out|leav\w+ out|delet\w+|trim\w*|los\w+|skip\w*|without|no)\s+` +
      String.raw`(?:(?:all|the|my|any|long|awkward|empty|of|those|these|her|his|their|pauses|silences|and)\s+)*(?:${things})\b`,
    'gi',
  )
const PAUSELESS = without('pauses?|silences?|silent (?:bits|parts|moments)|dead air|gaps?')
const RETAKELESS = without(
  '(?:bad|repeated|failed|wrong|spoilt|botched) (?:takes?|tries|attempts|sentences|parts)|retakes|false starts|mistakes|repetitions|stumbles',
)
/** So the application asks for it in its other languages. */
const RETAKELESS_ELSEWHERE = /tomas malas|prises ratées|riprese sbagliate|tomadas ruins/i

const IT = '(?:it|this|that|(?:the|my|this) (?:video|film|talk|recording|episode))'
/** "Sum it up", "cut it down to a minute", "make it shorter". */
const SUMMARY = new RegExp(
  String.raw`\b(?:summar(?:y|ies|i[sz]e\w*)|recaps?|in a nutshell|key points|main points|sum ${IT} up|` +
    String.raw`make ${IT} shorter|shorten ${IT}|condense ${IT}|(?:cut|trim|boil|turn) ${IT} (?:down )?(?:in)?to (?:an? |about )?(?:\d|half|one|minute|the))`,
  'i',
)

const CUTAWAY = String.raw`\b(?:b-?\s?rolls?|cut-?aways?|inserts?|overlays?)\b`
/** "And use the short one as b-roll" */
const CUTAWAY_WISH = new RegExp(
  String.raw`\b(?:use|using|put|show|add|with|take|lay)\b[^.,;:\n]*?${CUTAWAY}`,
  'gi',
)

/** Said of a video that is to lie over another one. */
export const wantsCutaway = (request: string): boolean => new RegExp(CUTAWAY, 'i').test(request)

export const wantsNoPauses = (request: string): boolean => request.search(PAUSELESS) >= 0

/** Of what somebody said more than once, only the last time is to stay. */
export const wantsNoRetakes = (request: string): boolean =>
  request.search(RETAKELESS) >= 0 || RETAKELESS_ELSEWHERE.test(request)

export const wantsSummary = (request: string): boolean => SUMMARY.test(request)

/** Their words name nothing that is to be heard. */
export const withoutForms = (request: string): string =>
  [PAUSELESS, RETAKELESS, CUTAWAY_WISH, new RegExp(SUMMARY, 'gi')].reduce(
    (text, form) => text.replace(form, ', '),
    request,
  )
