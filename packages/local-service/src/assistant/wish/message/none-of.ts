import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesCalled } from '../named-clips/clips-about.ts'

const NONE_OF =
  /(?<=^\W*(?:(?:ok(?:ay)?|hm+|so|please|perfect|great|sorry)\b\W*)*|\band )no (?!to\b)(?<name>[\p{L}'’ -]{2,30}?)(?: (?:please|pls))?(?:(?<and> and )(?=no )|(?:, ?|[.!;] ?)(?:but )?(?=\S)|(?= but )|$)/giu
/** What each clip may have, whatever it tells of */
const ON_CLIPS =
  /\b(?:music|sounds?|captions?|subtitles?|words?|text|titles?|logos?|emojis?|frames?|voices?|colou?rs?|problem|worries|hurry|idea|more|longer|new|others?)\b/i

/** "No goat, but the van please": a clip that is called so goes, and what is said next is another order, unless it comes instead. */
export const withNoneGoing = (text: string, clips: PresentPlan): string =>
  text.replaceAll(NONE_OF, (...found) => {
    const [words] = found as string[]
    if (/\binstead\b/i.test(text)) return words!
    const { name, and } = found.at(-1) as { name: string; and?: string }
    if (ON_CLIPS.test(name) || placesCalled(name, clips).length !== 1) return words!
    return `the ${name.replace(/^(?:the|my|our) /i, '')} can go${and ?? '. '}`
  })
