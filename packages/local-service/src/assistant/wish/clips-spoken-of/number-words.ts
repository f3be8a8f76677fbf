/** "A wide one", "another clip", "one in square" */
const ONE =
  /\b(?:another|a replacement|(?<!\bthe )new (?:one|clip)|an?(?: [\p{L}-]+){0,2} (?:one|clip|short|reel)|one (?:clip|short|reel))\b/iu
const SEVERAL =
  /\b(?:more|others|clips|shorts|reels|ones|some|several|all|both|them|they|these|those|same|again)\b/i

export const speaksOfSeveral = (text: string): boolean => SEVERAL.test(text)

export const speaksOfOne = (text: string): boolean => ONE.test(text)
