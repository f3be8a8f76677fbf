import { clipsThat, type PlannedClip } from '../../../runs/brief.ts'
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
 * without them.
 */
export function withoutLostFilms(
  wish: Wish,
  { partsOf }: Pick<Facts, 'partsOf'>,
  isThere: (mediaId: string) => boolean,
): Left {
  const isWhole = (parts: { mediaId: string }[]): boolean =>
    parts.every(({ mediaId }) => isThere(mediaId))
  const { clips = [], count = 0 } = wish
  const staying = [...new Set(clipsThat(wish, 'changed'))].filter((id) => !isWhole(partsOf(id)))
  const left = clips.flatMap((clip): PlannedClip[] => {
    const joins = clip.joins?.filter(({ parts }) => isWhole(parts))
    if (joins?.length === clip.joins?.length) return [clip]
    return joins!.length > 0 ? [{ ...clip, joins }] : []
  })
  if (staying.length === 0 && clips.every((clip, at) => clip === left[at])) return { wish, staying }
  const plan = { ...wish, clips: left, count: count - (clips.length - left.length) }
  return { wish: planWithout(plan, staying, newIn(plan)), staying }
}
