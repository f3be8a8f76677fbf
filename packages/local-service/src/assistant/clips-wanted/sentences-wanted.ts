import { sentencesAfter } from '@kavrix/request-reader'

import type { ClipSentence } from '../../choosing/index.ts'
import type { PlannedClip } from '../../runs/brief.ts'
import { cutOf } from '../clip-cuts.ts'
import type { Facts, Wish } from '../wish.ts'
import type { Clip } from './stories-known.ts'

/** So many sentences before and behind its story may still be meant. */
const AROUND = 3

/** The story of a clip, and what is said next to it */
function near(sentences: ClipSentence[]): ClipSentence[] {
  const first = sentences.findIndex(({ isBeyond }) => !isBeyond)
  const last = sentences.findLastIndex(({ isBeyond }) => !isBeyond)
  return sentences.slice(Math.max(0, first - AROUND), last + AROUND + 1)
}

/** What a clip shows once a message was carried out that wants something in it gone, or in; nothing where that is as it was */
export function cutWanted(
  clip: Clip,
  former: Clip[],
  text: string,
  plan: Wish,
  facts: Facts,
): PlannedClip['cut'] {
  const { projectId } = clip
  const planned = plan.clips?.find((each) => each.projectId === projectId)?.cut?.parts
  const sentences = near(facts.spokenNear(projectId, planned) ?? [])
  if (!sentences.some(({ isShown }) => isShown)) return undefined
  const before = former.flatMap((each) => facts.partsOf(each.projectId))
  const wasThere = ({ startMs, endMs }: ClipSentence): boolean =>
    before.some((part) => {
      const middle = (startMs + endMs) / 2
      return middle >= part.startMs && middle < part.endMs
    })
  const after = sentencesAfter(
    text,
    plan.talk?.texts ?? [],
    sentences.map((each) => ({
      said: each.text,
      isThere: each.isThere,
      isPlanned: each.isShown,
      wasThere: !each.isThere && wasThere(each),
    })),
    !plan.isDone,
  )
  const shown = after.flatMap(({ isShown }, at) => (isShown ? at : []))
  const isSame = sentences.every(({ isShown }, at) => isShown === after[at]!.isShown)
  if (isSame || shown.length === 0) return undefined
  return cutOf({ projectId, name: '', sentences }, shown).cut
}
