import { useEffect, useEffectEvent, useRef, useState } from 'react'

import type { SetupCheck } from './verdicts.ts'

const PERSISTS_FOR_MS = 1500
const SHOWN_AT_LEAST_MS = 3000

/** Lets through only a problem that lasts, and leaves it up long enough to be read. */
export function useCoachingCue(check: SetupCheck | undefined): SetupCheck | undefined {
  const [cue, setCue] = useState<SetupCheck>()
  const changedAt = useRef(-Infinity)
  const problem = check && `${check.id}:${check.verdict}`
  const show = useEffectEvent(() => {
    changedAt.current = performance.now()
    setCue(check)
  })
  useEffect(() => {
    const untilRead = Math.max(0, changedAt.current + SHOWN_AT_LEAST_MS - performance.now())
    const timer = setTimeout(() => show(), problem ? PERSISTS_FOR_MS : untilRead)
    return () => clearTimeout(timer)
  }, [problem])
  return cue
}
