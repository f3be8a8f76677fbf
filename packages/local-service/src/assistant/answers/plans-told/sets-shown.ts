import { isDeepStrictEqual } from 'node:util'

import type { StoredConversation } from '../../conversation/conversation-shelf.ts'
import { type Collaborators, factsOf } from '../../films/conversation-facts.ts'
import { filled, REPLIES } from '../../replies.ts'
import { clipNames, setTold } from '../clips-told/clips-told.ts'
import type { Draft } from '../reply.ts'

const { undo, bringBack } = REPLIES.buttons

/** The clips that there are now, and those before, the sets before these among them */
type Shown = { before: string[]; clips: string[]; sets?: string[][]; remarks: string[] }

/** Clips that only come back or go are put together at once, which costs nothing, and one click undoes it. */
export function setShown(
  conversation: StoredConversation,
  { before, clips, sets = [], remarks }: Shown,
  collaborators: Collaborators,
): Draft {
  const facts = factsOf(conversation, collaborators)
  if (isDeepStrictEqual(before, clips)) {
    const there = clipNames(facts.resultsOf(clips), clips)
    return { told: [filled(REPLIES.asides.made, { clips: there }), ...remarks] }
  }
  const first = collaborators.projects
    .allOf(conversation.userId)
    .find(({ projectId }) => projectId === (clips[0] ?? before[0]))
  const isOnlyOrdered = new Set(before).symmetricDifference(new Set(clips)).size === 0
  const isAsBefore = sets.some((set) => isDeepStrictEqual(set, clips))
  const told =
    isOnlyOrdered && isAsBefore
      ? REPLIES.sets.orderedBefore
      : setTold(before, clips, facts.resultsOf([...before, ...clips]))
  return {
    told: [told, ...remarks],
    card: {
      type: 'projects',
      projectIds: clips,
      collectionId: first?.collectionId ?? null,
      clips,
    },
    ways: [{ label: undo, reply: undo, set: before }],
  }
}

/** Whoever asks after a clip that went is told so, and has it back with a click. */
export function goneTold(
  conversation: StoredConversation,
  { id, set }: { id: string; set: string[] },
  collaborators: Collaborators,
): Draft {
  const { resultsOf } = factsOf(conversation, collaborators)
  return {
    told: [filled(REPLIES.sets.gone, { gone: clipNames(resultsOf([id]), [id]) })],
    ways: [{ label: bringBack, reply: bringBack, set }],
  }
}
