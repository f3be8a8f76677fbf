import { kindsWanted, type StoryKind } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'

const MOOD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|amusing|comical|witty|entertaining|humou?r\p{L}*|jok\p{L}+|emotional|touching|moving|inspir\p{L}+|motivat\p{L}+|serious|sad(?:dest)?|happ(?:y|iest)|cheerful|heart-?warming|warm|romantic|tender|gentle|heartfelt|dramatic|exciting|thrilling|boring|dull|embarrass\p{L}+|stupid|viral|cry|laugh\p{L}*|smile|honest|wise|clever|quot\p{L}+|jokey|swear\p{L}*|ridiculous|crazy|weird|sill(?:y|ier|iest)|daft(?:er|est)?|strange|absurd|cute|sweet\p{L}*|random|useful|practical|helpful|scar(?:y|iest)|hopeful|angry|proud|calm|quiet|peaceful|thoughtful|punchy|snappy|lively|upbeat|uplifting|light-?hearted)(?:d?e?r|e?st)?\b/iu

/** Nobody here can judge it. */
export const isMood = (wish: string): boolean => MOOD.test(wish)

/** "Funniest" */
export const moodSaidIn = (text: string): string | undefined => MOOD.exec(text)?.[0]

const LAUGHED_AT =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|amusing|comical|witty|humou?r\p{L}*|jok\p{L}+|laugh\p{L}*|sill(?:y|ier|iest))\b/iu
const SAD = /\b(?:sad\p{L}*|cry\p{L}*|cried|tears|depressing|tragic)\b/iu
/** "Jokes" and "funny ones": whoever wants the one wants the other. */
export const areOfOneMood = (one: string, other: string): boolean =>
  [LAUGHED_AT, SAD].some((mood) => mood.test(one) && mood.test(other))

/** What anybody says beside what they have to tell */
const CHATTER =
  /\b(?:chit-?chat|chatter|small ?talk|banter|fluff|filler|waffl\p{L}*|rambl\p{L}*)\b/iu
/** What is sad can be told by what it means, but hardly what is funny, and no sentence means that it is chatter. */
export const isOfTaste = (wish: string): boolean =>
  ((isMood(wish) || kindsWanted(wish).length > 0) && !SAD.test(wish)) ||
  CHATTER.test(wish.replace(' ', ''))

/** "Nothing too sad" as what is to stay out: "anything sad" */
export function sadnessRefused(wish: string): string | undefined {
  const [, what = ''] =
    /^(?:nothing|not|no) (?:too |very |really |anything )?(\S+)(?: (?:stuff|ones?|things?|bits?|parts?|stor(?:y|ies)|clips?|moments?))?$/i.exec(
      wish,
    ) ?? []
  return SAD.test(what) ? `anything ${what}` : undefined
}

/** "This one isn't so funny", but not "not too funny" and "not so sad": what a clip lacks */
const LACKED =
  /\b(?:not|(?:is|are|was|were)n['’]?t) (?:(?:all|so|that|very|really|even|quite|particularly) )*(fun|funny|hilarious|amusing|entertaining|touching|moving|exciting|thrilling|inspiring|useful|helpful)\b/iu
export const moodLackedIn = (text: string): string | undefined => LACKED.exec(text)?.[1]

const REFUSING =
  /(?:\b(?:no|not|nothing|never|without|too|less)|n['’]?t)(?: (?:any(?:thing)?|even|really|very|all|that|so|too|the|want|need|like|be))*\s*$/i

/**
 * "Too sad", "it isn't even funny": whatever is said of clips that way tells why somebody doesn't want some, and never
 * what others are to be like.
 */
export const isRefusedBehind = (before: string): boolean => REFUSING.test(before)

/** What says of no moment what it is about */
const MOMENT =
  /\b(?:that|which|will|the|a|an|some|any|his|her|their|my|our|most|more|very|really|and|or|to|make|makes|made|me|us|you|people|bits?|parts?|ones?|moments?|clips?|shorts?|stuff|things?|thing|something|anything|stor(?:y|ies)|lines?|scenes?)\b/gi

/** These can be heard. */
const SAID = /\b(?:jok|quot|swear)\p{L}*/iu

/** What a clip is to become, not which stories it tells */
const BECOMING = /^more \p{L}+$/iu

/** "That makes my followers laugh", "people can laugh about": what a story does to those who see it, whoever they are */
const FELT =
  /\b(?:(?:that|which|to|will|would|can)\b[^,.;:!?]*?|mak(?:es?|ing)\b[^,.;:!?]*?|people )\b(?:(?<funny>laugh|giggle|chuckle)|(?<cheerful>smile|grin)|(?<sad>cry|weep))(?: (?:about|at|over))?\b/giu

/** "That makes people laugh" is "funny". */
const withFeltNamed = (wish: string): string =>
  wish.replaceAll(FELT, (...found) => {
    const groups = found.at(-1) as Record<string, string | undefined>
    return Object.keys(groups).find((like) => groups[like])!
  })

/** "The funniest stories", but not "the funny bit with the goat", "the joke" and "more exciting" */
export function isOnlyMood(wish: string): boolean {
  const said = withFeltNamed(wish)
  return (
    isMood(said) &&
    !SAID.test(said) &&
    !BECOMING.test(said) &&
    !/\p{L}/u.test(said.replaceAll(new RegExp(MOOD, 'giu'), '').replaceAll(MOMENT, ''))
  )
}

/** What stories are like, and not what they tell */
const FELT_KINDS: StoryKind[] = ['funny', 'sad', 'touching', 'useful', 'exciting']

/** "More exciting" is what a clip is to become, but "more action" is what it is to show. */
const isBecoming = (wish: string): boolean =>
  /^(?:make|keep|let|turn)\b/i.test(wish) ||
  (/\b(?:more|less) \p{L}+\W*$/iu.test(wish) && !wordsWithTagsIn(wish).at(-1)!.is('Noun'))

/** "That go to the heart", "with action": "touching", "exciting" */
export function likeMeant(wish: string): string | undefined {
  const kinds = kindsWanted(wish)
  const isFelt = kinds.length > 0 && kinds.every((kind) => FELT_KINDS.includes(kind))
  return isFelt && !isBecoming(wish) ? kinds.join(' and ') : undefined
}

const ABOUT = / (?:in|at|with|about|from|on|of|for|during) /

/** "Stuff that went wrong in the lab", "cute with animals": what stories are like, and what they are about */
export function kindAndSubjectIn(wish: string): [kind: string, subject: string] | undefined {
  const at = [...wish.matchAll(new RegExp(ABOUT, 'g'))]
    .map(({ index, 0: link }) => [wish.slice(0, index), wish.slice(index + link.length)] as const)
    .find(([kind]) => kindsWanted(kind).length > 0)
  return at && [...at]
}

/** "The practical tips", but not "her advice to beginners", which is one thing */
const ADVICE = /\b(?:tips|tricks|hacks|advice)\b(?! (?:to|for|about|on|from)\b)/i
export const wantsAdvice = (wish: string): boolean => ADVICE.test(wish)

/** "Funny", by the name that a plan gives it: "funny ones" */
export const moodNamed = (said: string): string =>
  `${withFeltNamed(said).replace(/^(?:(?:that|which)(?:['’]s| is| are) )?(?:an?|the|some) |^(?:that|which)(?:['’]s| is| are) | (?:ones?|moments?|clips?|bits?|parts?|stuff|stories|story|things?)$/gi, '')} ones`

/** "Funny" and "the cat", of "funny ones about the cat"; "funny stories" are the same, but not "life stories" */
export function partsOfKind(phrase: string): string[] {
  const [, like = '', things, about] = /^(.+?) (ones|stories)(?: about (.+))?$/.exec(phrase) ?? []
  return like && (things === 'ones' || isOnlyMood(like)) ? [like, about!] : []
}

export const likeOf = (phrase: string): string | undefined => partsOfKind(phrase)[0]

/** What stories hold, though none of them names it */
const HELD =
  /\b(?:tips|tricks|hacks|advice|warnings|mistakes|lessons|arguments|disagreements|mishaps|failures|stories|anecdotes)$/i
export const namesHeld = (phrase: string): boolean => HELD.test(phrase)

/** Of "funny ones" and "tips", there are always others. */
export const namesKind = (phrase: string): boolean =>
  likeOf(phrase) !== undefined || namesHeld(phrase) || kindsWanted(phrase).length > 0

/** "Where something goes wrong", "everything that was decided" */
export const isClause = (phrase: string): boolean =>
  /^(?:everything )?(?:where|when|that|which|to)\b/i.test(phrase)
