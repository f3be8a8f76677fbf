import { type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Group, Panel, type PanelImperativeHandle, Separator } from 'react-resizable-panels'

const TIMELINE_HEIGHT = { default: 280, largestDefault: 400, min: 80, max: 600 }
/** A tall window has room for the main row below a few others. */
const TIMELINE_SHARE = 0.38

export type TimelinePanel = ReturnType<typeof useTimelinePanel>

export function useTimelinePanel() {
  const [panel, setHandle] = useState<PanelImperativeHandle | null>(null)
  const heightBefore = useRef(TIMELINE_HEIGHT.default)
  // It follows the height, so that dragging the separator opens and closes the timeline too.
  const [isExpanded, setExpanded] = useState(true)

  function toggle(): void {
    if (!panel) return
    if (isExpanded) heightBefore.current = panel.getSize().inPixels
    panel.resize(isExpanded ? TIMELINE_HEIGHT.min : heightBefore.current)
  }

  return { isExpanded, toggle, setHandle, setExpanded }
}

type EditorPageLayoutProps = {
  navbar: ReactNode
  sidebar: ReactNode
  timeline: ReactNode
  timelinePanel: TimelinePanel
  children: ReactNode
}

export function EditorPageLayout(props: EditorPageLayoutProps) {
  const { t } = useTranslation('editor')
  const { setHandle, setExpanded } = props.timelinePanel
  const [firstHeight] = useState(() =>
    Math.max(
      TIMELINE_HEIGHT.default,
      Math.min(TIMELINE_HEIGHT.largestDefault, Math.round(innerHeight * TIMELINE_SHARE)),
    ),
  )
  return (
    <div className="flex h-dvh flex-col overflow-hidden bg-background text-on-surface">
      {props.navbar}
      <div className="flex min-h-0 flex-1">
        <Group orientation="vertical" className="min-w-0 flex-1">
          <Panel minSize={160} style={{ overflow: 'hidden' }}>
            {props.children}
          </Panel>
          <Separator
            aria-label={t('layout.timeline_height')}
            className="relative z-10 h-px bg-outline outline-none after:absolute after:inset-x-0 after:-top-px after:h-0.75 after:bg-main after:opacity-0 after:transition-opacity focus-visible:after:opacity-100 data-[separator=active]:after:opacity-100 data-[separator=hover]:after:opacity-100"
          />
          <Panel
            panelRef={setHandle}
            defaultSize={firstHeight}
            minSize={TIMELINE_HEIGHT.min}
            maxSize={TIMELINE_HEIGHT.max}
            groupResizeBehavior="preserve-pixel-size"
            onResize={({ inPixels }) => setExpanded(inPixels > TIMELINE_HEIGHT.min + 1)}
            className="bg-surface"
            style={{ overflow: 'hidden' }}
          >
            {props.timeline}
          </Panel>
        </Group>
        {props.sidebar}
      </div>
    </div>
  )
}
