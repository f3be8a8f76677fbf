import type { MediaShelf } from '../../../media/media-shelf.ts'
import type { ProjectShelf } from '../../../projects/project-shelf.ts'
import { askedOf } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { changesClips } from '../../wish/finished-clips/clips-there.ts'
import type { Wish } from '../../wish/wish.ts'
import { briefAsMade } from './brief-writing.ts'
import { clipsTold, movesTold } from './changes-told.ts'
import { togetherTold, withoutTogether } from './clips-together.ts'
import { newPlanOf, wholePlanOf } from './plan.ts'

export const isMute = ({ media: mediaIds }: Brief, media: MediaShelf): boolean =>
  mediaIds.every((id) => media.get(id)?.hasAudio === false)

/** All that a plan does; of finished clips, also by itself what it changes */
export function planTold(
  userId: string,
  whole: Brief,
  wish: Wish,
  { media, projects }: { media: MediaShelf; projects: ProjectShelf },
) {
  const own = projects.allOf(userId)
  const titleOf = (id: string): string => own.find((each) => each.projectId === id)?.title ?? ''
  const together = togetherTold(whole, titleOf)
  const brief = withoutTogether(whole)
  const isSilent = isMute(brief, media)
  // "2 more" are counted without those that stay as they are beside them.
  const ofMore = askedOf(brief.request).isMore ? newPlanOf(brief, isSilent) : undefined
  // What is there is changed, and not what was planned last.
  const asMade = wish.from && changesClips(wish) ? briefAsMade(wish, brief) : undefined
  const ofClips = asMade && clipsTold(brief, asMade, wish)
  const isOfOthers = ofClips !== undefined || together.length > 0 || brief.outputs === 0
  const ofNews = isOfOthers ? newPlanOf(brief, isSilent) : (ofMore ?? wholePlanOf(brief, isSilent))
  const { replaced, moves } = movesTold(whole, wish, titleOf)
  const news = [...together, ...(ofNews ? [ofNews] : [])].join('; ')
  const plan = [ofClips ?? [], news ? `${news}${replaced}` : [], moves].flat().join('; ')
  return { asMade, ofClips, plan: plan[0]!.toUpperCase() + plan.slice(1) }
}
