import { clipsThat, type JoinedClip, type PlannedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { newIn, planWithout } from '../open-plan/open-plan.ts'
import type { Wish } from '../wish.ts'

type Left = {
  wish: Wish
  /** The finished clips that nobody can cut any more */
  staying: string[]
}

/**
 * As much of a plan as can be made once films were deleted: their clips stay as they are, and what is put together does
 * without them, if several are left.
 */
export function withoutLostFilms(
  wish: Wish,
  { partsOf }: Pick<Facts, 'partsOf'>,
  isThere: (mediaId: string) => boolean,
): Left {
  const isWhole = ({ parts }: { parts: { mediaId: string }[] }): boolean =>
    parts.every(({ mediaId }) => isThere(mediaId))
  const { clips = [], count = 0 } = wish
  const changed = clipsThat(wish, 'changed').filter((id) => !isWhole({ parts: partsOf(id) }))
  const apart = clips.filter(({ joins }) => joins && !joins.every(isWhole))
  if (changed.length + apart.length === 0) return { wish, staying: [] }
  const isOver = ({ joins = [] }: PlannedClip): boolean => joins.filter(isWhole).length < 2
  const over = apart.filter(isOver)
  const left = clips
    .filter((clip) => !over.includes(clip))
    .map((clip) => (apart.includes(clip) ? { ...clip, joins: clip.joins!.filter(isWhole) } : clip))
  const idsIn = (joins: JoinedClip[] = []): string[] =>
    joins.flatMap(({ projectId = [] }) => projectId)
  const lost = apart.flatMap(({ joins = [] }) => idsIn(joins.filter((each) => !isWhole(each))))
  const staying = [...new Set([...changed, ...lost])]
  const plan = { ...wish, clips: left, count: count - over.length }
  const kept = [...staying, ...over.flatMap(({ joins }) => idsIn(joins))]
  return { wish: planWithout(plan, kept, newIn(plan)), staying }
}
