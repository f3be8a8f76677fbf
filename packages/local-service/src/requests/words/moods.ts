const MOOD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|humou?r\p{L}*|jok\p{L}+|emotional|touching|moving|inspir\p{L}+|motivat\p{L}+|serious|sad(?:dest)?|happ(?:y|iest)|cheerful|heart-?warming|warm|romantic|dramatic|boring|dull|embarrass\p{L}+|stupid|viral|cry|laugh\p{L}*|smile|honest|wise|clever|quot\p{L}+|jokey|swear\p{L}*|ridiculous|crazy|weird|silly|strange|absurd|cute|sweet\p{L}*|random)\b/iu

/** Nobody here can judge it. */
export const isMood = (wish: string): boolean => MOOD.test(wish)

/** What the search for meanings has learnt from marked stories */
const TOLD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|humou?r\p{L}*|laugh\p{L}*|sad(?:dest)?|serious|emotional|touching|moving)\b/iu

export const isToldMood = (wish: string): boolean => TOLD.test(wish)

/** What says of no moment what it is about */
const MOMENT =
  /\b(?:the|a|an|some|any|his|her|their|my|our|most|more|very|really|and|or|to|make|makes|made|me|us|you|people|bits?|parts?|ones?|moments?|clips?|shorts?|stuff|things?|thing|something|anything|stor(?:y|ies)|lines?|scenes?)\b/gi

/** These can be heard. */
const SAID = /\b(?:jok|quot|swear)\p{L}*/iu

/** "The funniest stories", but not "the funny bit with the goat" and "the joke" */
export const isOnlyMood = (wish: string): boolean =>
  isMood(wish) &&
  !SAID.test(wish) &&
  !/\p{L}/u.test(wish.replaceAll(new RegExp(MOOD, 'giu'), '').replaceAll(MOMENT, ''))
