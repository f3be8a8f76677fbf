/*
 * Blocks navigation to another path while leave conditions or unpromoted changes exist, then tries
 * to settle both. If that works the navigation goes on, if a condition is not met it is cancelled,
 * and if saving fails or takes too long the caller is told to ask the person.
 */
import { type EditorDraftManager, SaveNotAppliedError } from '@kavrix/editor-document/drafts'
import { useEffect, useEffectEvent, useState } from 'react'
import { type Location, useBlocker } from 'react-router'

import { domainLogger } from '../../../foundation/api/index.ts'
import { areLeaveConditionsMet, hasLeaveConditions } from '../../../shell/leave-conditions.ts'
import { finishTyping } from '../../host/index.ts'

const LEAVE_PROMOTION_TIMEOUT_MS = 10_000

class LeavePromotionTimeoutError extends Error {
  override readonly name = 'LeavePromotionTimeoutError'

  constructor() {
    super('Saving before leaving took too long')
  }
}

/** Holds a change of page back until the work is saved, and asks when it cannot be. */
export function useLeaveGuard(draft: EditorDraftManager) {
  const blocker = useBlocker(({ currentLocation, nextLocation }) => {
    // A change of only the query or the hash keeps the editor open, so it passes.
    if (currentLocation.pathname === nextLocation.pathname) return false
    // Comes before the check, so that an edit completed by it is counted among the changes.
    finishTyping()
    return hasLeaveConditions() || draft.hasUnpromotedChanges()
  })
  const destination = blocker.state === 'blocked' ? blocker.location : undefined
  // Holds the location object itself. A later attempt to leave has another object, so it does not
  // inherit this question.
  const [askedFor, setAskedFor] = useState<Location>()
  const answer = useEffectEvent((mayLeave: boolean) => blocker[mayLeave ? 'proceed' : 'reset']?.())

  useEffect(() => {
    if (!destination) return
    // Turns false when the attempt ends or is replaced, so a late result cannot answer a different
    // one.
    let isBlocked = true
    prepareLeaving(draft).then(
      (mayLeave) => isBlocked && answer(mayLeave),
      (error: unknown) => {
        if (!isBlocked) return
        if (!(error instanceof SaveNotAppliedError)) {
          domainLogger.error('[editor drafts] saving before leaving failed', error)
        }
        setAskedFor(destination)
      },
    )
    return () => {
      isBlocked = false
    }
  }, [destination, draft])

  return {
    isAskingToLeave: destination !== undefined && askedFor === destination,
    // Goes on without saving; the work was not promoted when this is offered.
    leave: () => blocker.proceed?.(),
    stay: () => blocker.reset?.(),
  }
}

async function prepareLeaving(draft: EditorDraftManager): Promise<boolean> {
  // The conditions are settled before the checkpoint, so changes they bring about are saved with
  // it. A refusal skips the save.
  if (!(await areLeaveConditionsMet())) return false
  await saveBeforeLeaving(draft)
  return true
}

function saveBeforeLeaving(draft: EditorDraftManager): Promise<void> {
  const { promise, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(
    () => reject(new LeavePromotionTimeoutError()),
    LEAVE_PROMOTION_TIMEOUT_MS,
  )
  // The timeout ends only the waiting. The promotion itself is not cancelled and may still succeed
  // afterwards.
  return Promise.race([draft.promote('CHECKPOINT'), promise]).finally(() => clearTimeout(timer))
}
