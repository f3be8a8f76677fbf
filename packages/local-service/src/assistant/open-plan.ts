import { askedOf } from '../requests/index.ts'
import { clipsThat, isMade, type PlannedClip } from '../runs/brief.ts'
import { clipsWanted } from './later-message/own-looks.ts'
import type { Latest, Wish } from './wish.ts'

const isNew = ({ becomes }: PlannedClip): boolean => becomes === 'new'

export const newIn = (plan: Wish): number => clipsWanted(plan).filter(isNew).length

export const topicsIn = ({ request }: Wish): number => askedOf(request).wanted.length

/** The clips that are there and don't stay as they are */
export const touchedIn = (plan: Wish): string[] => [
  ...clipsThat(plan, 'changed'),
  ...clipsThat(plan, 'replaced'),
]

/** A plan that leaves these clips as they are, and has so many new ones. */
export function planWithout(plan: Wish, ids: string[], count: number): Wish {
  let left = count
  const clips = clipsWanted(plan).flatMap((clip): PlannedClip[] => {
    if (isNew(clip)) return left-- > 0 ? [clip] : []
    return [ids.includes(clip.projectId!) ? { projectId: clip.projectId, becomes: 'kept' } : clip]
  })
  const shows = plan.shows?.slice(0, count)
  return { ...plan, clips, shows, count: clips.filter(isMade).length }
}

/** Whatever a message is read as, it changes the plan that is open. */
export const asChange = (latest: Latest): Latest => ({
  ...latest,
  acts: ['change'],
  isByHand: false,
  isChange: true,
  missed: undefined,
  inDoubt: undefined,
  doubted: [],
})

/** Without anything new, where a plan has nothing else to do, there is none, and all stays as it is. */
export const orNone = (plan: Wish, latest: Latest): Wish =>
  touchedIn(plan).length + newIn(plan) > 0
    ? { ...plan, latest }
    : { ...plan.before!, latest: { ...latest, acts: ['chat'], isChange: false, isByHand: false } }
