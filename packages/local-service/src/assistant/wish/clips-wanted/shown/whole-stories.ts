import { tellingStemsIn } from '../../../../english/words.ts'
import { besideWhole, LONGEST_CLIP_MS, namesWhole } from '../../../../requests/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { cutOf } from '../../clip-cuts/cut-told.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Changes } from '../there/planned-clips.ts'
import type { Clip } from '../there/stories-known.ts'

const CLAUSES = /(?<=[.!?;])\s+|,?\s+(?=(?:and|but|while) )/i

/**
 * Whether a message wants all of a story in its new clip, whatever length others are to have: it says so where it names
 * that, or just behind, or of all.
 */
export function isWantedWhole({ topics = [], title }: ToldStory, text: string): boolean {
  const called = tellingStemsIn([...topics, title].join(' '))
  const isNaming = (clause = ''): boolean => tellingIn(clause).some((stem) => called.includes(stem))
  return text.split(CLAUSES).some((clause, at, clauses) => {
    if (!namesWhole(clause)) return false
    const isOfOthers = tellingIn(besideWhole(clause)).length > 0
    return isNaming(clause) || (!isOfOthers && (at === 0 || isNaming(clauses[at - 1])))
  })
}

/** What a new clip tells that shows all of its story; nothing where that is too long for one */
export function toldWhole(told: ToldStory, whole: ToldStory = told): ToldStory | undefined {
  const { startMs, endMs } = whole
  if (endMs - startMs > LONGEST_CLIP_MS) return undefined
  return { ...whole, topics: told.topics ?? whole.topics, parts: [{ startMs, endMs }] }
}

/** All of the story that a clip tells in part */
export function wholeOf({ projectId }: Clip, facts: Facts): Changes | undefined {
  const sentences = facts.spokenNear(projectId) ?? []
  const places = sentences.flatMap(({ isBeyond }, at) => (isBeyond ? [] : at))
  const isShown = places.every((at) => sentences[at]!.isThere)
  return isShown ? undefined : { cut: cutOf({ projectId, name: '', sentences }, places).cut }
}
