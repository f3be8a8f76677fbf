import { createLive, useLive } from '../../../foundation/live-value/index.ts'

/** Outlives the panel: the timeline reads it when a transition is resized. */
const transitionApplyToAll = createLive(false)

export const isTransitionApplyToAll = transitionApplyToAll.get
export const setTransitionApplyToAll = transitionApplyToAll.set

export const useTransitionApplyToAll = (): boolean => useLive(transitionApplyToAll)
