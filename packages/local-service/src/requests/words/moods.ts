const MOOD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|humou?r\p{L}*|jok\p{L}+|emotional|touching|moving|inspir\p{L}+|motivat\p{L}+|serious|sad(?:dest)?|happ(?:y|iest)|cheerful|heart-?warming|warm|romantic|dramatic|boring|dull|embarrass\p{L}+|stupid|viral|cry|laugh\p{L}*|smile|honest|wise|clever|quot\p{L}+|jokey|swear\p{L}*|ridiculous|crazy|weird|silly|strange|absurd|cute|sweet\p{L}*|random)\b/iu

/** Nobody here can judge it. */
export const isMood = (wish: string): boolean => MOOD.test(wish)

/** What says of no moment what it is about */
const MOMENT =
  /\b(?:that|which|will|the|a|an|some|any|his|her|their|my|our|most|more|very|really|and|or|to|make|makes|made|me|us|you|people|bits?|parts?|ones?|moments?|clips?|shorts?|stuff|things?|thing|something|anything|stor(?:y|ies)|lines?|scenes?)\b/gi

/** These can be heard. */
const SAID = /\b(?:jok|quot|swear)\p{L}*/iu

/** "The funniest stories", but not "the funny bit with the goat" and "the joke" */
export const isOnlyMood = (wish: string): boolean =>
  isMood(wish) &&
  !SAID.test(wish) &&
  !/\p{L}/u.test(wish.replaceAll(new RegExp(MOOD, 'giu'), '').replaceAll(MOMENT, ''))

const BEHIND = /^(?:that|which|where|when|to|for|with)\b/i

/** What clips are like, by the name that a plan gives it: "funny ones", "ones that make people laugh" */
export function kindNamed(said: string): string {
  const like = said.replace(/^(?:an?|the|some) /i, '')
  if (BEHIND.test(like)) return `ones ${like}`
  return `${like.replace(/ (?:ones?|moments?|clips?|bits?|parts?|stuff|stories|story|things?)$/i, '')} ones`
}

/** "Clips that make people laugh", but "funny clips" */
export const isToldBehind = (like: string): boolean => BEHIND.test(like)

export const isKind = (phrase: string): boolean => /^ones | ones$/.test(phrase)

/** What they are like, without that */
export const likeOf = (kinds: { phrase: string }[]): string | undefined =>
  kinds.map(({ phrase }) => phrase.replace(/^ones | ones$/, '')).join(' and ') || undefined
