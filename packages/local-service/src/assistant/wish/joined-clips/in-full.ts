import { partsTogether } from '@kavrix/service-records'

import { partsShowing } from '../../../choosing/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { type ShownPart, toldPartsOf } from '../../../runs/record/taken.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Pieces } from './pieces-known.ts'

/** "The blue bread in full", "with all its sentences" */
const IN_FULL =
  /\bin full\b|\b(?:all|every one) (?:of )?(?:its|the|his|her|their) sentences\b|\bevery sentence\b|\b(?:full(?: length)?|uncut|complete)(?= *(?:$|[.,;!?]|(?:too|as well|please|pls|again|there)\b))/i

/** All that is said in the story of which a clip shows some */
export function wholeOf(join: JoinedClip, facts: Facts): JoinedClip {
  const spoken = join.parts.length > 0 ? facts.spokenAround(toldPartsOf(join.parts)) : undefined
  const own = (spoken ?? []).filter(({ isBeyond }) => !isBeyond)
  if (own.length === 0) return join
  const { mediaId } = join.parts[0]!
  const parts = partsShowing(own, [...own.keys()]).map((part): ShownPart => ({ mediaId, ...part }))
  return { ...join, parts: partsTogether([parts]) }
}

/** What a clip shows of these stories, with those in full of which a text wants that, or all where it names none; nothing where it wants none */
export function withStoriesInFull(
  text: string,
  shown: number[],
  { joins, names }: Pieces,
  facts: Facts,
): JoinedClip[] | undefined {
  const clauses = clausesSaid(text).filter((clause) => IN_FULL.test(clause.text))
  if (clauses.length === 0) return undefined
  const named = clauses
    .flatMap((clause) => namesSaidIn(clause, names))
    .flatMap((name) => placesNamed(name.text, { ...names, meant: undefined }))
  return shown.map((at) =>
    named.length === 0 || named.includes(at) ? wholeOf(joins[at]!, facts) : joins[at]!,
  )
}
