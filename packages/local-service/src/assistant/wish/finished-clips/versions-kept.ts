import type { Aspect } from '@kavrix/service-records'

import { SHAPE, shapeIn, shapeOfUse } from '../../../requests/index.ts'
import { VERSION } from '../clips-spoken-of/titled-clips.ts'
import type { Results } from '../facts.ts'
import { shapesPosted } from '../named-clips/clips-posted.ts'

/** "Another version", but not "make it a short version", "into a short version" */
const OTHER_VERSION = new RegExp(String.raw`(?<!\b(?:into|it|them|\d+) )${VERSION.source}`, 'i')

const OLD = String.raw`(?:mine|my own|(?:the|my|our) ${SHAPE} (?:ones?|versions?|clips?)|(?:old|original|former|previous|existing|earlier|current|present|long|short|uncut|full|whole)(?:er)? (?:[\w'’-]+ ){0,2}(?:ones?|versions?|cuts?|clips?)|originals?(?=\W*$|[.,;!?]| (?:as|too|also)\b)|(?:first|other|this|that|my|your) versions?)`

/** "Keep the long one", "I still want mine", "the first version must remain", but not "keep the first one" */
const KEEPING = new RegExp(
  String.raw`\b(?:keep|leave|still (?:want|need|like))\b[^.!?;,]*\b${OLD}\b(?! (?:out|away)\b)|\bstill (?:want|need|like) (?:these|those|them)(?: ones)?(?= (?:too|as well|for)\b|\W*$|[.,;!?])|\b${OLD}\b[^.!?;,]* (?:remains?|stays?|kept)\b`,
  'i',
)
const BOTH =
  /\b(?:need|want|keep|have) (?:them |to (?:have|keep) )?both(?: of them| versions)?(?=\W*$|[.,;!?])/i
/** "Keep the tall one" says nothing of a square one. */
const KEPT_SHAPE = new RegExp(
  String.raw`\b(?:keep|leave)\b[^.!?;,]*?\b(${SHAPE}) |\b(${SHAPE}) (?:ones?|versions?|clips?)\b[^.!?;,]* (?:remains?|stays?|kept)\b`,
  'i',
)
const UNTOUCHED = /\b(?:keep|leave)\b[^.!?;,]* (?:untouched|alone|as (?:it is|they are))\b/i
/** "Next to the long one", "beside those", but not "next to the text" */
const NEXT_TO =
  /\b(?:next to|alongside|besides?|in addition to|additionally to|on top of) (?:(?:the|my|our|this|that|these|those) (?:[\w-]+ ){0,2}(?:ones?|versions?|clips?)|it|this|that|these|those|mine|what)\b/i
/** What a message wants beside other versions, without these */
export const withoutNextTo = (text: string): string => text.replace(NEXT_TO, '')

/** "Bring back the short version, next to the long one": no place is meant, but that both are there. */
const BACK_BESIDE =
  /(?<=\bback\b[^.!?;]*?),? (?:right |just )?(?:next to|beside|alongside) (?:the|my) (?:long|short|new|other|present|current)(?:er)? (?:one|version|clip|cut)\b/gi
export const withBothTold = (text: string): string =>
  text.replaceAll(BACK_BESIDE, ' too, I need both')

/** "The short version back as well": whoever calls one by its length knows of the other one. */
const VERSION_TOO =
  /\b(?:long|short|old)(?:er)? (?:\p{L}+ ){0,3}?(?:version|one|clip|cut)\b[^.!?;,]* (?:too|as well|also)\b/iu

/** "Also a 10 second version of each", "the goat also as a short version" */
const ALSO_VERSION =
  /\b(?:also|additionally) (?:in |as )?(?:an? )?(?:\d[\w-]*|short\w*|long\w*)(?: [\w-]+)? version\b/i

const AGAIN =
  /\b(?:a )?second time\b|\btwice\b|\b(?:additional|further|extra) (?:one|clip)\b(?=.*\bagain\b)/i
const BACK_TOO = /\bback\b[^.!?;,]* (?:too|as well|also)\b/i

/** It names nothing, though others say "well", too. */
const AS_WELL = /\bas well\b/gi
export const withoutAsWell = (text: string): string => text.replace(AS_WELL, '')

const CLAUSES = /(?<=[.!?;,:])\s+|\s+(?=(?:but|and) )/

const isOfOld = (clause: string): boolean =>
  [KEEPING, BOTH, UNTOUCHED].some((words) => words.test(clause))

/** Whether a message says at such a place only that old versions stay: "upright, too, but I still need the wide ones" */
export function isOfOldAt(text: string, at: number): boolean {
  let end = 0
  const clause = text.split(/(?<=[.!?;:,]\s+)(?=\S)|(?<=\s)(?=(?:but|and) )/).find((each) => {
    end += each.length
    return at < end
  })
  return KEEPING.test(clause ?? '')
}

/** Whether a message wants to keep the version that is there of a clip */
export const keepsPresent = (text: string): boolean =>
  [KEEPING, BOTH, NEXT_TO, VERSION_TOO].some((words) => words.test(text))

/** Whether a message calls what it wants a version of a clip that is there */
export const namesVersion = (text: string): boolean =>
  [OTHER_VERSION, AGAIN, BACK_TOO, /\bversion\b/i].some((words) => words.test(text))

/** Whether a message wants another version of a clip beside the one that is there */
export const wantsBoth = (text: string): boolean =>
  [OTHER_VERSION, KEEPING, BOTH, NEXT_TO, AGAIN, BACK_TOO, ALSO_VERSION].some((words) =>
    words.test(text),
  )

/** "Wide, too", "also as a square", but not "the second one too" */
const ALSO_SHAPED = [
  /\b(?:also|too|as well|additionally)\b((?: [\w:]+){1,4})/gi,
  /((?:[\w:]+ ){1,3})(?:also|too|as well|an['’]? all)\b/gi,
]
/** "For phones, too" */
const shapeSaidIn = (words: string): Aspect | undefined => shapeIn(words) ?? shapeOfUse(words)
/** "Can you also do the van in square?" */
const ALSO_DONE = /\balso (?:do|get|have|need|want)\b[^.!?;]* (?:in|as) ((?:an? )?[\w:]+)/i
/** "On top", "a second time" */
const ADDED = /\b(?:on top|addition\w*|extra|second time)\b/i
/** "That one again as a square", "and a wide one", but "make them wide again", "make it a wide one" */
const ONE_MORE = new RegExp(
  String.raw`\bagain\b|\bboth\b(?! (?:in |as )?${SHAPE})|(?<!\b(?:it|is|as) )(?:\binto )?\ban? [\w:]+ one\b`,
  'i',
)
const INSTEAD = new RegExp(
  String.raw`\b(?:instead|in (?:its|their) place|replac\w+|rather than|(?:don['’]?t|no longer|not) need\b[^.!?]*\b(?:old|any ?more|${SHAPE}))\b`,
  'i',
)

const SHAPED = new RegExp(String.raw`\b${SHAPE} (?:ones|clips|videos)\b`, 'gi')

/** "All the upright ones wide, too": whoever calls clips by the shape that they have wants them in a further one. */
const callsByShape = (text: string, own: Aspect): boolean =>
  (text.match(SHAPED) ?? []).some((words) => shapeIn(words) === own) ||
  shapesPosted(text)?.includes(own) === true

/** A clip of which somebody wants another version */
type OtherVersion = {
  id: string
  /** All of which they want one */
  ids: string[]
  wanted?: Aspect
  there?: Pick<Results, 'projectIds' | 'shapes'>
}

/**
 * Whether a clip stays beside another version of it, by what a message says of the clip that is there; nothing where
 * that is left open.
 */
export function staysBeside(
  text: string,
  { id, ids, wanted, there = { projectIds: [], shapes: [] } }: OtherVersion,
): boolean | undefined {
  const { projectIds, shapes } = there
  const own = shapes[projectIds.indexOf(id)]
  const [, late, early] = KEPT_SHAPE.exec(text) ?? []
  const kept = shapeIn(late ?? early ?? '')
  if (INSTEAD.test(text)) return false
  if (wantsBoth(text) && (!kept || kept === own)) return true
  if (!wanted || wanted === own) return undefined
  // "Both wide, and one more about the van, wide, too" is only said of another one.
  const isAlso = ALSO_SHAPED.some((each) =>
    [...text.matchAll(each)].some(
      ({ 1: words, index }) =>
        shapeSaidIn(words!) === wanted && shapeSaidIn(text.slice(0, index)) !== wanted,
    ),
  )
  const isDoneToo = shapeIn(ALSO_DONE.exec(text)?.[1] ?? '') === wanted
  const isFurther = isAlso || isDoneToo || (ids.length === 1 && ONE_MORE.test(text))
  // Where others are wide, "wide, too" is said of the shape, and else of a further one.
  const isLikeOthers = projectIds.some(
    (each, at) => each !== id && !ids.includes(each) && shapes[at] === wanted,
  )
  const isOfShape = own !== undefined && callsByShape(text, own)
  return ADDED.test(text) || (isFurther && (isOfShape || !isLikeOthers)) ? true : undefined
}

/** Whether a message wants something that is to be made in a further shape beside its own: "and a square version, too" */
export function wantsShapeBeside(text: string, own: Aspect, wanted: Aspect): boolean {
  const said = text.split(CLAUSES).filter((clause) => !isOfOld(clause))
  const there = { projectIds: [''], shapes: [own] }
  return (
    wanted !== own && staysBeside(said.join(' '), { id: '', ids: [''], wanted, there }) === true
  )
}

/** What a message says beside that clips stay as they are */
export const withoutKeeping = (text: string): string =>
  withoutAsWell(text)
    .split(CLAUSES)
    .filter((clause) => !isOfOld(clause))
    .map(withoutNextTo)
    .join(' ')
    .replace(AGAIN, '')
    .trim()

/** "Please keep the old version as well. I need both." */
const ALSO = /\b(?:too|also|as well|both|beside\w*|next to)\b/i
const TALK =
  /^\W*(?:(?:no+|yes|yeah|ok(?:ay)?|sorry|please|thanks?(?: you)?|but|and|oh|wait)\b\W*)*$/i

/** Whether a text only says of old versions that they stay, and orders nothing */
export const isOnlyOfOld = (text: string): boolean =>
  KEEPING.test(text) && TALK.test(withoutKeeping(text))

/** Whether a message says nothing but that the old versions stay beside those that are planned */
export const isKeepingOld = (text: string): boolean =>
  ALSO.test(text) && wantsBoth(text) && TALK.test(withoutKeeping(text))

/** What a message says beside a clause that keeps the old versions, "but keep the long ones too"; nothing where none does */
export function besideKeptOld(text: string): { kept: string; left: string } | undefined {
  const clause = text.split(CLAUSES).find((each) => isOnlyOfOld(each) && !shapeIn(each))
  const kept = clause?.replace(/[.,;:!?]+$/, '')
  const left = kept && text.replace(kept, '').replace(/\s+(?=[.,;:!?]|$)/g, '')
  return left && /\p{L}/u.test(left) ? { kept: kept!, left } : undefined
}
