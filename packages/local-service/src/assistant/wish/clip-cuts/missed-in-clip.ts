import { tellingStemsIn } from '../../../english/words.ts'
import { filled, REPLIES } from '../../replies.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'

const NAME = String.raw`(?<name>(?:the|my|our|number|clip) [^.,;:!?]+?)`
const LACKS = String.raw`(?:(?:really|still|just|also) )*(?:needs?|lacks?|miss(?:es)?|(?:is|are) missing)`
const WANTED = String.raw`(?:(?:bring|put|get|add|take|have) (?:it|that|this|them|him|her)|i(?: want|['’]d like| would like) (?:it|that|this|them|him|her))`
const MISSED = new RegExp(
  String.raw`\b${NAME} ${LACKS} (?<missed>(?!to\b)[^.,;:!?]+)[^\p{L}\d]+(?:(?:so|and|please|pls|then) )*${WANTED} back(?: in)?\b`,
  'iu',
)

/** Whether a clip has left out something of its story that tells this */
function hasLeftOut(id: string, missed: string, facts: Facts): boolean {
  const sentences = facts.spokenNear(id) ?? []
  const stems = tellingIn(missed)
  return sentences.some(({ isThere, isBeyond, text }) => {
    const said = isThere || isBeyond ? [] : tellingStemsIn(text)
    return stems.some((stem) => said.includes(stem))
  })
}

/** "The cobra needs the old man jumping, bring that back": what comes back is said in that clip, and is no other version of it. */
export const withMissedInClip = (text: string, there: Wish, facts: Facts): string =>
  text.replace(MISSED, (words: string, ...all) => {
    const { name, missed } = all.at(-1) as { name: string; missed: string }
    const [place, ...others] = placesNamed(name, presentOf(there, facts))
    const id = place === undefined ? undefined : there.results!.projectIds[place]
    if (!id || others.length > 0 || !hasLeftOut(id, missed, facts)) return words
    return `put ${missed} back in ${filled(REPLIES.which.name, { number: place! + 1 })}`
  })
