import { VERSION } from '../clips-spoken-of/titled-clips.ts'

/** "Another version", but not "make it a short version", "into a short version" */
const OTHER_VERSION = new RegExp(String.raw`(?<!\b(?:into|it|them|\d+) )${VERSION.source}`, 'i')

const OLD = String.raw`(?:(?:old|original|former|previous|existing|earlier|current|present|long|short|uncut|full|whole)(?:er)? (?:[\w'’-]+ ){0,2}(?:ones?|versions?|cuts?|clips?)|originals?(?=\W*$|[.,;!?]| (?:as|too|also)\b)|(?:first|other|this|that|my|your) versions?)`

/** "Keep the long one", "the first version must remain", but not "keep the first one" */
const KEEPING = new RegExp(
  String.raw`\b(?:keep|leave)\b[^.!?;,]*\b${OLD}\b(?! (?:out|away)\b)|\b${OLD}\b[^.!?;,]* (?:remains?|stays?|kept)\b`,
  'i',
)
const BOTH =
  /\b(?:need|want|keep|have) (?:them |to (?:have|keep) )?both(?: of them| versions)?(?=\W*$|[.,;!?])/i
const UNTOUCHED = /\b(?:keep|leave)\b[^.!?;,]* (?:untouched|alone|as (?:it is|they are))\b/i
const NEXT_TO =
  /\b(?:next to|alongside|besides?|in addition to) (?:it|this|that|the|my|these|those)\b(?: [\w-]+ (?:ones?|versions?|clips?)\b| one\b)?/i
const AGAIN =
  /\b(?:a )?second time\b|\btwice\b|\b(?:additional|further|extra) (?:one|clip)\b(?=.*\bagain\b)/i
const BACK_TOO = /\bback\b[^.!?;,]* (?:too|as well|also)\b/i

/** It names nothing, though others say "well", too. */
const AS_WELL = /\bas well\b/gi
export const withoutAsWell = (text: string): string => text.replace(AS_WELL, '')

const CLAUSES = /(?<=[.!?;,:])\s+|\s+(?=(?:but|and) )/

const isOfOld = (clause: string): boolean =>
  [KEEPING, BOTH, UNTOUCHED].some((words) => words.test(clause))

/** Whether a message calls what it wants a version of a clip that is there */
export const namesVersion = (text: string): boolean =>
  [OTHER_VERSION, AGAIN, BACK_TOO, /\bversion\b/i].some((words) => words.test(text))

/** Whether a message wants another version of a clip beside the one that is there */
export const wantsBoth = (text: string): boolean =>
  [OTHER_VERSION, KEEPING, BOTH, NEXT_TO, AGAIN, BACK_TOO].some((words) => words.test(text))

/** What a message says beside that clips stay as they are */
export const withoutKeeping = (text: string): string =>
  withoutAsWell(text)
    .split(CLAUSES)
    .filter((clause) => !isOfOld(clause))
    .join(' ')
    .replace(NEXT_TO, '')
    .replace(AGAIN, '')
    .trim()

/** "Please keep the old version as well. I need both." */
const ALSO = /\b(?:too|also|as well|both|beside\w*|next to)\b/i
const TALK =
  /^\W*(?:(?:no+|yes|yeah|ok(?:ay)?|sorry|please|thanks?(?: you)?|but|and|oh|wait)\b\W*)*$/i

/** Whether a message says nothing but that the old versions stay beside those that are planned */
export const isKeepingOld = (text: string): boolean =>
  ALSO.test(text) && wantsBoth(text) && TALK.test(withoutKeeping(text))
