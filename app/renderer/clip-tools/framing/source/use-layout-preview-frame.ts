import { useEffect, useState } from 'react'

import { domainLogger } from '../../../foundation/api/index.ts'
import type { LayoutFrame } from '../../layouts/index.ts'
import { canvasFrameOf, type SourceFrameReader } from './source-frame-reader.ts'

/** Long enough that stepping through the scenes does not read each of them. */
const STILL_DELAY_MS = 400

/** A settled frame of the source, read anew for every key. */
export function useLayoutPreviewFrame(
  readFrame: SourceFrameReader['readSettledFrame'],
  key: number,
): LayoutFrame | null {
  const [still, setStill] = useState<{ key: number; frame: LayoutFrame | null }>()
  useEffect(() => {
    const reading = new AbortController()
    const timer = setTimeout(() => {
      readFrame(reading.signal).then(
        (canvas) =>
          canvas && !reading.signal.aborted && setStill({ key, frame: canvasFrameOf(canvas) }),
        (error: unknown) => domainLogger.error('Layout preview frame failed', error),
      )
    }, STILL_DELAY_MS)
    return () => {
      clearTimeout(timer)
      reading.abort()
    }
  }, [readFrame, key])
  return still?.key === key ? still.frame : null
}
