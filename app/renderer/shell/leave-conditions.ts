import { useEffect, useEffectEvent } from 'react'

type LeaveCondition = () => Promise<boolean>

const conditions = new Set<LeaveCondition>()

/** The router knows one blocker at a time: this is how the rest of a page has a say in it. */
export function useLeaveCondition(isActive: boolean, mayLeave: LeaveCondition): void {
  const ask = useEffectEvent(mayLeave)
  useEffect(() => {
    if (!isActive) return
    const condition = () => ask()
    conditions.add(condition)
    return () => void conditions.delete(condition)
  }, [isActive])
}

export const hasLeaveConditions = (): boolean => conditions.size > 0

export async function areLeaveConditionsMet(): Promise<boolean> {
  for (const mayLeave of conditions) if (!(await mayLeave())) return false
  return true
}
