import { clipsJoinedIn } from '@kavrix/service-records'

import { doMeet, type Part } from '../../../choosing/index.ts'
import type { JoinedClip, PlannedClip } from '../../../runs/brief.ts'
import { isJoined, rangeOf, type ShownPart } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'

/** Whether a clip was put together of others: it tells no story of its own. */
export const isPutTogether = (projectId: string, facts: Pick<Facts, 'shownIn'>): boolean =>
  isJoined(facts.shownIn(projectId))

/** Whether some of these stretches and some of those overlap */
export const doShowSame = (one: Part[], other: Part[]): boolean =>
  one.some((part) => other.some((each) => doMeet(each, part)))

/** The story of which these parts show some, as far as somebody has listened to it */
const storyOf = ([first]: ShownPart[], facts: Facts): Part | undefined =>
  first && facts.storiesTold().find((story) => doShowSame([story], [first]))

/** What a clip shows of each story, in its order: a summary may have several lines of one. */
export const storiesShownIn = (shown: ShownPart[], facts: Facts): ShownPart[][] =>
  clipsJoinedIn(shown).reduce<ShownPart[][]>((all, own) => {
    const story = all.length > 0 ? storyOf(own, facts) : undefined
    if (!story || !doShowSame([story], all.at(-1)!.slice(0, 1))) return [...all, own]
    const [{ isJoint: _joint, ...first }, ...others] = own as [ShownPart, ...ShownPart[]]
    return [...all.slice(0, -1), [...all.at(-1)!, { ...first, isCut: true }, ...others]]
  }, [])

/** All by which somebody may call what a clip shows: also what it leaves out of that story */
export const saidAround = (parts: ShownPart[], facts: Facts): string =>
  [storyOf(parts, facts) ?? parts].flat().map(facts.saidWithin).join(' ')

/** What a clip calls a story that it shows among others */
export const titleAround = (parts: ShownPart[], facts: Facts): string =>
  facts.titleWithin(storyOf(parts, facts) ?? rangeOf(parts))

/** What such a clip was put together of, in its order */
export const joinsShownIn = (shown: ShownPart[], facts: Facts): JoinedClip[] =>
  storiesShownIn(shown, facts).map((parts) => ({
    title: titleAround(parts, facts),
    parts: parts.map(({ isJoint: _joint, ...part }) => part),
  }))

/** The clips that an open plan puts together */
export const plannedTogether = ({ isDone, clips = [] }: Wish): PlannedClip[] =>
  isDone ? [] : clips.filter(({ joins }) => joins)
