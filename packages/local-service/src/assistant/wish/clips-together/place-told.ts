/** "Helmet first", "start with the goat", but not "the first two" */
const PLACING =
  /(?<!\b(?:the|my|our|these|those) )\b(?:first|last|(?:at|to|onto) the (?:very )?(?:end|start|beginning|front|back|top|bottom))\b(?! (?:one|two|three|few|\d))|\b(?:start|begin|open|end|finish|clos)\w*\s+(?:it )?(?:off )?(?:with|on)\b/i

/** Whether a text tells where something comes, "starting with the roof" */
export const tellsPlace = (text: string): boolean => PLACING.test(text)
