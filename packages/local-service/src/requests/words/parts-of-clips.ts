/** "Could that bit come out?" */
const PART = /\b(?:that|this|the) (?:[\p{L}'’-]+ )?(?:bit|part|sentence|line|remark)\b/iu

/** Whether somebody speaks of a part of a clip: the rest of it is to stay. */
export const namesPartOfClip = (text: string): boolean => PART.test(text)
