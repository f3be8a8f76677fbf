import type { MarkedPassage } from '@kavrix/request-reader'

import { isLength } from './lengths.ts'

const SHORTENED = String.raw`(?:summary|recap|overview|teaser|trailer)`
const ALL = String.raw`(?:everything|it all|(?:the|my|this) (?:whole|entire|full|complete)\b)`

/** "A 2 minute summary", "a 3-minute version of the whole thing" */
const BEHIND = new RegExp(
  String.raw`^[ -]*(?:long )?(?:\p{L}+ )?(?:${SHORTENED}\b|(?:version|cut|edit|video|film) (?:of|from) ${ALL})`,
  'iu',
)
/** "A summary of 2 minutes", "the whole talk cut down to 2 minutes" */
const BEFORE = new RegExp(
  String.raw`\b(?:${SHORTENED} (?:\p{L}+ ){0,2}|${ALL} (?:\p{L}+ ){1,3}down to )$`,
  'iu',
)

/** What is said beside several clips of how long all of the film is to be says nothing of theirs. */
export const withoutLengthOfWhole = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  passages.filter((each) => {
    const { start, text: said } = each
    const isOfWhole =
      BEHIND.test(text.slice(start + said.length)) || BEFORE.test(text.slice(0, start))
    return !(isLength(each) && isOfWhole)
  })
