import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react'

type LeaveCondition = () => Promise<boolean>

const conditions = new Set<LeaveCondition>()
const listeners = new Set<() => void>()

function change(act: () => void): void {
  act()
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The router knows one blocker at a time: this is how the rest of a page has a say in it. */
export function useLeaveCondition(isActive: boolean, mayLeave: LeaveCondition): void {
  const ask = useEffectEvent(mayLeave)
  useEffect(() => {
    if (!isActive) return
    const condition = () => ask()
    change(() => conditions.add(condition))
    return () => change(() => conditions.delete(condition))
  }, [isActive])
}

/**
 * Asks the person before a change of page, for as long as the caller is mounted. A question that
 * goes without an answer is a no, unless nothing would be lost any more by then.
 */
export function useLeaveQuestion({ endsSafely = false } = {}) {
  const [isAsked, setAsked] = useState(false)
  const answer = useRef<(mayLeave: boolean) => void>(undefined)
  useLeaveCondition(true, () => {
    const { promise, resolve } = Promise.withResolvers<boolean>()
    answer.current = resolve
    setAsked(true)
    return promise
  })
  useEffect(() => () => answer.current?.(endsSafely), [endsSafely])

  const settle = (mayLeave: boolean): void => {
    answer.current?.(mayLeave)
    setAsked(false)
  }
  return { isAsked, leave: () => settle(true), stay: () => settle(false) }
}

export const hasLeaveConditions = (): boolean => conditions.size > 0

export const useHasLeaveConditions = (): boolean =>
  useSyncExternalStore(subscribe, hasLeaveConditions)

export async function areLeaveConditionsMet(): Promise<boolean> {
  for (const mayLeave of conditions) if (!(await mayLeave())) return false
  return true
}
