import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'

/** "The old teaser can go if it's still there" */
const IF_THERE =
  /(?<order>(?:^|(?<=[.!?;,]\s))[^.!?;,]*?\b(?<name>(?:the|that|my|our|those) [^.!?;,]+?) (?:can|could|may|should|must|has to|have to) go),? if (?:it|they|that|those)(?:['’]s|['’]re| is| are) still (?:in )?(?:there|around|here|in it)\b/iu
const OLD = /\b(?:old|original|previous|former|first) /i

/** What is to go only if it is still there: without the order where nothing is called so, or another clip has come for it. */
export function withGoneLeft(
  text: string,
  clips: PresentPlan,
  { successors = {}, results }: Wish,
): string {
  const { 0: words, groups } = IF_THERE.exec(text) ?? {}
  if (!words) return text
  const { order, name } = groups as Record<'order' | 'name', string>
  const came = new Set(Object.values(successors))
  const places = placesNamed(name, clips).filter(
    (at) => !(OLD.test(name) && came.has(results!.projectIds[at]!)),
  )
  return text.replace(words, places.length > 0 ? order : '').trim()
}
