/*
 * Builds the context that the timeline's components share and places the controls, the grid and
 * the context menu inside it. The props are split three ways: inputs for the context, the two
 * slots drawn here, and the rest for the grid. The UI store, the host view and both refs last as
 * long as the provider, while the context value is rebuilt when an input changes.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react'

import type { EditorHost } from '../../host/index.ts'
import { ClipGesturesProvider } from '../gestures/index.ts'
import { createTimelineUiStore, CurrentTimeline, type TimelineContext } from '../state/index.ts'
import { pixelsPerSecondAt } from '../time/index.ts'
import { TimelineContextMenu } from './context-menu.tsx'
import { TimelineGrid, type TimelineGridProps } from './timeline-grid.tsx'

export type TimelineProviderProps = TimelineGridProps &
  Omit<TimelineContext, 'store' | 'pixelsPerSecond' | 'scroller' | 'rowsArea'> & {
    controls: ReactNode
    /** Shown below the controls in place of the rows. */
    collapsed: ReactNode
  }

/** A view of whichever host was given last, for gestures and drops that outlast a render. */
function createHostView(first: EditorHost) {
  let current = first
  // The proxy stays the same object while each property read goes to the newest host. A value
  // already taken out of it, such as a destructured `project`, does not update.
  return {
    view: new Proxy(first, { get: (_, field: keyof EditorHost) => current[field] }),
    follow: (host: EditorHost) => (current = host),
  }
}

export function TimelineProvider(props: TimelineProviderProps) {
  const { host, duration, zoom, missing, media, processingClips, presets, ...rest } = props
  const { controls, collapsed, ...grid } = rest
  const [store] = useState(createTimelineUiStore)
  // A proxy must report the true values of a frozen target, and a spread copy is never frozen.
  const [{ view, follow }] = useState(() => createHostView({ ...host }))
  const scroller = useRef<HTMLDivElement>(null)
  const rowsArea = useRef<HTMLDivElement>(null)
  const timeline = useMemo((): TimelineContext => {
    // Has to run during render, before the children read from `view`, or they would draw the
    // previous host. The new context value then tells them of the change, as `view` itself looks
    // unchanged.
    follow(host)
    const pixelsPerSecond = pixelsPerSecondAt(zoom)
    const inputs = { duration, zoom, missing, media, processingClips, presets }
    return { ...inputs, host: view, store, pixelsPerSecond, scroller, rowsArea }
  }, [host, view, follow, store, duration, zoom, missing, media, processingClips, presets])

  return (
    <CurrentTimeline value={timeline}>
      <div
        data-timeline=""
        className="flex size-full flex-col overflow-clip bg-surface select-none"
      >
        <div className="h-10 shrink-0">{controls}</div>
        {!grid.visible && collapsed}
        <ClipGesturesProvider selection={host.selection}>
          <TimelineGrid {...grid} />
        </ClipGesturesProvider>
      </div>
      <TimelineContextMenu />
    </CurrentTimeline>
  )
}
