import { type Aspect, type ClipSet, partsKeyOf } from '@kavrix/service-records'

import { doMeet, type Part } from '../../choosing/index.ts'
import type { FoundReply } from '../turns/found-replies.ts'
import type { GivenTitle } from '../wish/clip-titles/titled.ts'

/** A clip that a plan makes, with the finished one that it shows anew */
export type MadeClip = {
  projectId?: string
  isNew: boolean
  isJoined: boolean
  aspect: Aspect
  parts: Part[]
  /** What somebody calls it */
  title?: string
}

/** What an answer does, whatever it says */
export type Effect = {
  titles: GivenTitle[]
  out: ClipSet
  back: ClipSet
  /** Changed clips that stay as they are, too */
  beside: ClipSet
  made: MadeClip[]
  isOrdered: boolean
  /** It only waits for somebody to start it. */
  isPlan: boolean
}

/** What becomes of the clips that are there; nothing of an answer of which that isn't known */
export function effectOf({ card, titles = [] }: FoundReply, there: ClipSet): Effect | undefined {
  const none = { titles, out: [], back: [], beside: [], made: [], isOrdered: false, isPlan: false }
  if (!card) return none
  if (card.type === 'projects') {
    const { clips = card.projectIds } = card
    const out = there.filter((id) => !clips.includes(id))
    const back = clips.filter((id) => !there.includes(id))
    const staying = clips.filter((id) => there.includes(id))
    const isOrdered = staying.join() !== there.filter((id) => clips.includes(id)).join()
    return { ...none, out, back, isOrdered }
  }
  if (card.type !== 'brief' || card.brief.goal !== 'CLIPS') return undefined
  const { clips = [], results = [], outputs, isOrdered = false } = card.brief
  if (results.length < outputs) return undefined
  const idsThat = (isSo: (clip: (typeof clips)[number]) => boolean | undefined): ClipSet =>
    clips.flatMap((clip) => (isSo(clip) && clip.projectId) || [])
  return {
    titles,
    out: idsThat(({ becomes }) => becomes === 'replaced'),
    back: idsThat(({ isBack }) => isBack),
    beside: idsThat(({ isBeside }) => isBeside),
    made: results.map(({ projectId, aspect, parts, title, isNamed }) => ({
      // One that comes back in another shape may as well be told to be new.
      projectId: there.find((id) => id === projectId),
      isNew: projectId === undefined,
      isJoined: parts.some(({ isJoint }) => isJoint),
      aspect,
      parts,
      title: isNamed && title,
    })),
    isOrdered,
    isPlan: true,
  }
}

const keyOf = ({ projectId, aspect, parts, title }: MadeClip): string =>
  [projectId, aspect, partsKeyOf(parts), title].join()

const keysIn = ({ titles, out, back, beside, made, isOrdered }: Effect): string[] => [
  ...titles.map(({ projectId, title }) => `${projectId} ${title}`),
  ...out.map((id) => `out ${id}`),
  ...back.map((id) => `back ${id}`),
  ...beside.map((id) => `beside ${id}`),
  ...made.map(keyOf),
  ...(isOrdered ? ['ordered'] : []),
]

export const isSameEffect = (one: Effect, other: Effect): boolean =>
  keysIn(one).toSorted().join() === keysIn(other).toSorted().join()

/** Whether some of these tell the story of a clip, too */
export const isToldIn = (
  { parts, aspect }: Pick<MadeClip, 'parts' | 'aspect'>,
  made: Pick<MadeClip, 'parts' | 'aspect'>[],
  isInAnyShape: boolean,
): boolean =>
  made.some(
    (each) =>
      (isInAnyShape || each.aspect === aspect) &&
      each.parts.some((part) => parts.some((other) => doMeet(other, part))),
  )

/** How many clips an answer brings whose stories another one doesn't tell */
export const newsBeside = ({ made }: Effect, other: Effect): number =>
  made.filter((clip) => clip.isNew && !isToldIn(clip, other.made, true)).length

/** Whether an answer tells a story that another one doesn't, in a clip of its own or among others */
export function tellsMore({ made }: Effect, other: Effect): boolean {
  const told = other.made.flatMap(({ parts }) => parts)
  return made.some(({ parts }) => parts.some((part) => !told.some((each) => doMeet(each, part))))
}

/** Whether an answer does all that another one does; how long new clips are, is nobody's wish. */
export function holds(whole: Effect, part: Effect, isInAnyShape = false): boolean {
  const keys = new Set(keysIn(whole))
  const isMade = (clip: MadeClip): boolean =>
    clip.projectId && !isInAnyShape
      ? keys.has(keyOf(clip))
      : isToldIn(clip, whole.made, isInAnyShape)
  return keysIn({ ...part, made: [] }).every((key) => keys.has(key)) && part.made.every(isMade)
}
