import { useCallback, useMemo, useState } from 'react'

import { clamp } from './clamp.ts'
import { defaultZoomOf, timelineWidthPx, type TimelineZoom, zoomBounds } from './zoom.ts'

const OPENING_SECONDS = 30

/**
 * The zoom in force for content of a length. Until the user chooses one it opens as for a short
 * project, and only ever widens the view, when the content no longer fits.
 */
export function useTimelineZoom(spanSeconds: number) {
  const [viewWidth, setViewWidth] = useState(0)
  const [referenceWidth, setReferenceWidth] = useState(0)
  const [automatic, setAutomatic] = useState<TimelineZoom>()
  const [chosen, setChosen] = useState<TimelineZoom>()
  const bounds = useMemo(() => zoomBounds(spanSeconds, viewWidth), [spanSeconds, viewWidth])
  const defaultZoom = defaultZoomOf(bounds)

  if (chosen === undefined && viewWidth > 0) {
    if (automatic === undefined) {
      setAutomatic(defaultZoomOf(zoomBounds(OPENING_SECONDS, referenceWidth)))
    } else if (timelineWidthPx(spanSeconds, automatic) > viewWidth && defaultZoom < automatic) {
      setAutomatic(defaultZoom)
    }
  }

  const onZoom = useCallback(
    (zoom: TimelineZoom) => setChosen(clamp(zoom, bounds.min, bounds.max)),
    [bounds],
  )
  const onViewport = useCallback((width: number, rulerWidth: number) => {
    setViewWidth(width)
    setReferenceWidth((first) => first || rulerWidth)
  }, [])
  return { zoom: chosen ?? automatic ?? defaultZoom, zoomBounds: bounds, onZoom, onViewport }
}
