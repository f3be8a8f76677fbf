import { successorIn } from '@kavrix/service-records'

import { isPutTogether } from '../clips-together/put-together.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import type { JoinedNamed } from './joined-named.ts'
import { clausesIn, type Parted } from './said-of-joined.ts'

/** "The long one as it was", "back to how it was", "it was better the first way" */
const FORMERLY =
  /\b(?:as|how|like) (?:it|that|this) (?:was|used to be)\b|\bthe (?:old|first|other|previous|earlier|original) (?:way|order)\b(?! (?:a?round|about))|\bback to (?:the (?:old|first|previous|earlier|original)|what it was)\b/i
const AT_FIRST = /\b(?:first|original\w*|in the beginning)\b/i
const SENTENCE = /(?<=[.!?;])\s+/
/** "Keep the new one, too" */
const KEEPING_NEW =
  /^\W*(?:(?:and|but|please)\W+)*(?:keep|leave) (?:the (?:new|short|long|present|other)\w* (?:one|version)|this one|both)\b[^,.!?;]*[,.!?;]*\s*/i

/** "Put the long one back to how it was, and two more of the goat": what a sentence says of the clip, and what else */
function partedAt(name: string, sentence: string): Parted {
  const clauses = clausesIn(sentence)
  const said = [...sentence.matchAll(new RegExp(FORMERLY, 'gi'))]
  const starts = [sentence.indexOf(name), ...said.map(({ index }) => index)]
  const [first, last] = [Math.min(...starts), Math.max(...starts)].map((start) =>
    clauses.findLastIndex((clause) => clause.start <= start),
  ) as [number, number]
  const end = clauses[last + 1]?.start ?? sentence.length
  const inside = sentence.slice(clauses[first]!.start, end)
  return { inside, rest: sentence.replace(inside, '').trim() }
}

/** What becomes of a finished clip that shows several, once a message wants it as it was before; nothing where it doesn't */
export function asFormerly(
  text: string,
  id: string,
  named: JoinedNamed[],
  { made = [], successors = {}, sets = [] }: Wish,
  facts: Facts,
): (Parted & { entries: Entry[] }) | undefined {
  const name = named.find(({ ids }) => ids.includes(id))
  const sentences = text.split(SENTENCE)
  const own = sentences.find((each) => name && each.includes(name.text) && FORMERLY.test(each))
  if (!own) return undefined
  const earlier = [...new Set(sets.flat())].filter(
    (each) =>
      !made.includes(each) &&
      successorIn(made, successors, each) === id &&
      isPutTogether(each, facts) &&
      facts.resultsOf([each]).projectIds.length > 0,
  )
  const former = AT_FIRST.test(own.replace(name!.text, '')) ? earlier[0] : earlier.at(-1)
  if (!former) return undefined
  const { inside, rest: beside } = partedAt(name!.text, own)
  const others = sentences.flatMap((each) => (each === own ? beside || [] : each))
  const rest = others.map((each) => each.replace(KEEPING_NEW, ''))
  const isStaying = rest.join() !== others.join()
  return {
    inside,
    rest: rest.join(' ').trim(),
    entries: [
      { projectId: former, becomes: 'kept', isBack: true },
      { projectId: id, becomes: isStaying ? 'kept' : 'replaced' },
    ],
  }
}
