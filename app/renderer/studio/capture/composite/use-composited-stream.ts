import { useEffect, useState } from 'react'

import { createLive, useLive } from '../live.ts'
import type { ProposalLayout } from './composite-layout.ts'
import { startCompositor } from './compositor.ts'

/** A new stream for every change of what it shows. */
export function useCompositedStream(
  camera: MediaStream | undefined,
  sharedScreen: MediaStream | undefined,
  layout: ProposalLayout,
  { isCameraMirrored = false } = {},
): MediaStream | undefined {
  const [composite] = useState(() => createLive<MediaStream | undefined>(undefined))
  const screen = layout === 'camera' ? undefined : sharedScreen
  useEffect(() => {
    if (!camera) return
    const { stream, stop } = startCompositor({ camera, screen, layout, isCameraMirrored })
    composite.set(stream)
    return () => {
      composite.set(undefined)
      stop()
    }
  }, [composite, camera, screen, layout, isCameraMirrored])
  return useLive(composite)
}
