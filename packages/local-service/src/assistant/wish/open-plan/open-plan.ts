import { tellingStemsIn } from '../../../english/words.ts'
import { askedOf, type PlanLine, topicPhraseOf, withPlanLines } from '../../../requests/index.ts'
import { clipsThat, isMade, type PlannedClip } from '../../../runs/brief.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Latest, Wish } from '../wish.ts'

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

const ANYTHING =
  /\b(?:best|strongest|highlights|any\w*|whatever|surprise|you (?:can )?(?:pick|choose|decide))\b/i

/**
 * A plan after a message: it isn't about anything all at once where nobody has said so, and what somebody has
 * named is in it. What wasn't understood leaves it as it was.
 */
export function withTopicsKept(plan: Wish, next: Wish, text: string): Wish {
  const { goal, isDone, latest } = next
  const isOpen = goal === 'CLIPS' && !isDone && !next.isArranged && newIn(next) > 0
  if (!latest || !isOpen || plan.isDone || topicsIn(next) > 0 || ANYTHING.test(text)) return next
  const named = latest.said.passages.filter(
    ({ mark, text: words }) => mark === 'wanted' && tellingIn(words).length > 0,
  )
  const lines = named.map((each): PlanLine => ['With', topicPhraseOf(each.text)])
  if (lines.length > 0) return { ...next, request: withPlanLines(next.request, lines) }
  const said = tellingStemsIn(text)
  const about = askedOf(plan.request).wanted.flatMap(({ stems }) => stems)
  const isStruck = about.length === 0 || about.some((stem) => said.includes(stem))
  return isStruck ? next : { ...plan, latest: { ...asChange(latest), doubted: [text] } }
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
