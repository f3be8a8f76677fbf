/*
 * Ties one hand-off bridge to the life of a component and mirrors its state into React. A new
 * domain or an unmount closes the bridge, which also ends its hand-off.
 */
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'

import { useDomain } from '../api/index.ts'
import type { EditSource } from './edit-source.ts'
import {
  CLOSED_MEDIA_HANDOFF,
  createMediaHandoffBridge,
  type MediaHandoffBridge,
  type MediaHandoffState,
} from './media-handoff-bridge.ts'

export function useMediaHandoffBridge({
  onMediaAdded,
}: {
  onMediaAdded: (source: EditSource) => void
}): MediaHandoffState & { openBridge: () => void; closeBridge: () => void } {
  const { domain } = useDomain()
  const [state, setState] = useState(CLOSED_MEDIA_HANDOFF)
  const bridge = useRef<MediaHandoffBridge>(undefined)
  // Reaches the callback of the latest render without making it a dependency, so a new callback
  // does not close an open hand-off.
  const handOn = useEffectEvent(onMediaAdded)

  useEffect(() => {
    const created = createMediaHandoffBridge({
      domain,
      onStateChange: setState,
      onMediaAdded: (source) => handOn(source),
    })
    bridge.current = created
    return created.close
  }, [domain])

  return {
    ...state,
    openBridge: useCallback(() => bridge.current?.open(), []),
    closeBridge: useCallback(() => bridge.current?.close(), []),
  }
}
