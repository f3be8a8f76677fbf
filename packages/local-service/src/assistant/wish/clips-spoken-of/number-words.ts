import { countNamed } from '../../../requests/index.ts'

/** "A wide one", "another clip", "one in square" */
const ONE =
  /\b(?:another|a replacement|(?<!\bthe )new (?:one|clip)|an?(?: [\p{L}-]+){0,2} (?:one|clip|short|reel)|one (?:clip|short|reel))\b/iu
const SEVERAL =
  /\b(?:more|others|clips|shorts|reels|ones|some|several|all|both|them|they|these|those|same|again)\b/i

export const speaksOfSeveral = (text: string): boolean => SEVERAL.test(text)

export const speaksOfOne = (text: string): boolean => ONE.test(text)

const OTHER = '(?:other|different|new|better|further)'
/** "I'd rather have others", "something else for both", but not "the others can stay" */
const OTHERS = new RegExp(
  String.raw`(?<!\b(?:the|all|any|my|our|your|these|those|no|keep|leave) )\b(?:others|${OTHER} (?:ones|clips|stories|moments|videos|shorts))\b|\bsomething (?:else|${OTHER}) (?:for (?:both|each|all|them|these|those)\b|(?:for|than|instead of|in place of) [^,.;:!?]+ and )`,
  'i',
)

/** Whether several are to come, whatever these are */
export const speaksOfOthers = (text: string): boolean => OTHERS.test(text)

/** "Three others": how many of these somebody counts */
export const othersCounted = (text: string): number | undefined =>
  countNamed(/(?:^|\s)[\p{L}\d]+ $/u.exec(text.slice(0, OTHERS.exec(text)?.index))?.[0] ?? '')
