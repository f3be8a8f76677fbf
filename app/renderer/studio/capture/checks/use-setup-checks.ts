/*
 * Ties a setup coach to a React component: the coach watches the stream while it is there, and its
 * verdicts come back as a list of checks that redraws the component when they change.
 */
import { type RefObject, useEffect, useMemo, useState } from 'react'

import { useLive } from '../../../foundation/live-value/index.ts'
import { createCoach } from './coach.ts'
import type { FrameDetector } from './face-tracking.ts'
import { checksOf } from './verdicts.ts'

export type SetupChecks = ReturnType<typeof useSetupChecks>

export function useSetupChecks(
  videoRef: RefObject<HTMLVideoElement | null>,
  stream: MediaStream | undefined,
  getDetector?: () => Promise<FrameDetector>,
) {
  // The coach is made once, so a different getDetector on a later render has no effect.
  const [coach] = useState(() => createCoach(getDetector))
  // What watch returns becomes the effect's cleanup, run when the stream changes or the component
  // goes.
  useEffect(() => stream && coach.watch(stream, () => videoRef.current), [coach, stream, videoRef])
  const verdicts = useLive(coach.verdicts)
  return {
    checks: useMemo(() => checksOf(verdicts), [verdicts]),
    isTrackingFaces: useLive(coach.isTrackingFaces),
    hasFaceTrackingFailed: useLive(coach.hasFaceTrackingFailed),
    mainFace: coach.mainFace,
    levelDb: coach.levelDb,
    startSampling: coach.startSampling,
    stopSampling: coach.stopSampling,
  }
}
