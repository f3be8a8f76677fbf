/*
 * Runs a compositor for as long as the camera stream and the layout stay the same, and hands it to
 * the component through a live value.
 */
import { useEffect, useState } from 'react'

import { createLive, useLive } from '../../../foundation/live-value/index.ts'
import type { ProposalLayout } from './composite-layout.ts'
import { type Compositor, startCompositor } from './compositor.ts'

/** A new stream for every change of what it shows. */
export function useCompositedStream(
  camera: MediaStream | undefined,
  sharedScreen: MediaStream | undefined,
  layout: ProposalLayout,
  { isCameraMirrored = false, compose = startCompositor } = {},
): Omit<Compositor, 'stop'> | undefined {
  const [composite] = useState(() => createLive<Compositor | undefined>(undefined))
  // In the camera layout the screen is left out, so starting or ending a share does not rebuild
  // the stream.
  const screen = layout === 'camera' ? undefined : sharedScreen
  useEffect(() => {
    if (!camera) return
    const compositor = compose({ camera, screen, layout, isCameraMirrored })
    composite.set(compositor)
    // Readers lose the compositor before its tracks are stopped.
    return () => {
      composite.set(undefined)
      compositor.stop()
    }
  }, [composite, compose, camera, screen, layout, isCameraMirrored])
  return useLive(composite)
}
