import { isLength, SHAPE, readingOf } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'

const SENTENCES = /(?<=[.!?]\s+)(?=\S)/
const LOOK = new RegExp(String.raw`\b(?:${SHAPE}|\d+|(?:short|long|sec|min)\w*)\b`, 'i')

/** "The goat square, because our printer only does square ones": why somebody wants a shape orders none. */
const REASON = new RegExp(
  String.raw`(?<=\b${SHAPE}\b[^.!?;]*?),? because [^.!?;]*\b${SHAPE}\b[^.!?;,]*`,
  'gi',
)

/** "My intern picked square, anyway": what is only told beside orders gives no clip a shape or a length. */
export function withoutAsides(text: string, { present }: PresentPlan): string {
  const sentences = text.split(SENTENCES)
  const isAside = (sentence: string): boolean => {
    if (!LOOK.test(sentence)) return false
    const { acts, looks, passages } = readingOf(sentence, present)
    const isOfLook = (looks.aspect ?? looks.length ?? passages.find(isLength)) !== undefined
    return isOfLook && acts.every((act) => act === 'chat')
  }
  const left = sentences.length > 1 ? sentences.filter((each) => !isAside(each)) : []
  return (left.length > 0 ? left.join('').trim() : text).replaceAll(REASON, '')
}
