import { kindNamed } from '../../../../meaning/liked.ts'
import { type MarkedPassage, moodNamed, type Reading } from '../../../../requests/index.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import type { Wish } from '../../wish.ts'

/** "2 more like the dog one" */
const LIKENED = /\b(?:like|similar to) ((?:the|that|this|clip|number) [^,.;:!?\u23ce]+)/iu

/** What kind of stories somebody wants who likens them to a finished clip, whatever that is about */
export function kindLikened({ text }: Reading, there: Wish, facts: Facts): string | undefined {
  const [, name] = LIKENED.exec(text) ?? []
  const [place, other] = name ? placesNamed(name, presentOf(there, facts)) : []
  const id = other === undefined && place !== undefined && there.results?.projectIds[place]
  const parts = id ? facts.partsOf(id) : []
  const kind = parts.length > 0 && kindNamed(facts.kindsOf(parts) ?? new Float32Array())
  return kind ? moodNamed(kind) : undefined
}

/** What others are likened to is none of what they are about: "another one like the cow". */
export function withoutLikened(said: Reading): Reading {
  const found = LIKENED.exec(said.text)
  const isLikened = ({ start }: MarkedPassage): boolean =>
    found !== null && start >= found.index && start < found.index + found[0].length
  return { ...said, passages: said.passages.filter((each) => !isLikened(each)) }
}
