/*
 * Holds the widths and hidden flags of the workspace's panels and gives them, with the actions
 * that change them, to everything below. Whether the sidebar is collapsed lives in the sidebar's
 * own state, so actions on the sidebar may have to change both. A handle begins a drag, window
 * listeners follow it, and `panelDragStepOf` decides what each move means. The chat's width is
 * computed from the window until someone sets it by hand.
 */
import {
  createContext,
  type PointerEvent as ReactPointerEvent,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'

import { useSidebar, useSidebarShortcut } from '../sidebar-state/index.ts'
import {
  defaultChatWidthOf,
  loadWorkspacePanels,
  PANEL_WIDTH_FIELDS,
  type PanelDrag,
  panelDragStepOf,
  type PanelId,
  saveWorkspacePanels,
  SIDEBAR_WIDTH_VARIABLE,
  WORKSPACE_PANEL_DEFAULTS,
  type WorkspacePanels,
} from './workspace-panels.ts'

export type WorkspacePanelsValue = WorkspacePanels & {
  draggingPanel: PanelId | null
  startDrag: (panel: PanelId, event: ReactPointerEvent) => void
  resetWidth: (panel: PanelId) => void
  /** Gives a panel a width by hand; a collapsed sidebar comes back with it. */
  setWidth: (panel: PanelId, width: number) => void
  setChatHidden: (isHidden: boolean) => void
  setEditorChatHidden: (isHidden: boolean) => void
}

const WorkspacePanelsContext = createContext<WorkspacePanelsValue | undefined>(undefined)

/**
 * Gives undefined outside a provider, by which `WorkspaceShell` notices whether it is nested.
 */
export function useOptionalWorkspacePanels(): WorkspacePanelsValue | undefined {
  return useContext(WorkspacePanelsContext)
}

export function useWorkspacePanels(): WorkspacePanelsValue {
  const value = useContext(WorkspacePanelsContext)
  if (!value) {
    throw new Error('useWorkspacePanels must be used within a WorkspacePanelsProvider')
  }
  return value
}

export function WorkspacePanelsProvider({ children }: { children: ReactNode }) {
  const { isCollapsed, setIsCollapsed } = useSidebar()
  const [panels, setPanels] = useState(loadWorkspacePanels)
  // Not stored, so after a reload the chat follows the window again.
  const [isChatSizedByHand, setChatSizedByHand] = useState(false)
  useSidebarShortcut()

  const change = useCallback(
    (changes: Partial<WorkspacePanels>) => setPanels((current) => ({ ...current, ...changes })),
    [],
  )

  // Runs after width changes too, though only the hidden flags are written.
  useEffect(() => saveWorkspacePanels(panels), [panels])
  useLayoutEffect(() => {
    const { style } = document.documentElement
    style.setProperty(SIDEBAR_WIDTH_VARIABLE, `${panels.sidebarWidth}px`)
  }, [panels.sidebarWidth])

  // As an effect event it reads the latest sidebar width without making the effect below depend on
  // it. Dragging the sidebar wider therefore leaves the chat alone until the window is resized or
  // the sidebar folds or unfolds.
  const fitChat = useEffectEvent((isSidebarCollapsed: boolean) => {
    const { innerWidth } = window
    change({ chatWidth: defaultChatWidthOf(innerWidth, isSidebarCollapsed, panels.sidebarWidth) })
  })
  // Fits before the first paint, so the chat's default width is not seen. Once the chat is sized
  // by hand, the cleanup removes the listener and the width stays.
  useLayoutEffect(() => {
    if (isChatSizedByHand) return
    const fit = () => fitChat(isCollapsed)
    fit()
    window.addEventListener('resize', fit)
    return () => window.removeEventListener('resize', fit)
  }, [isChatSizedByHand, isCollapsed])

  // The width is stored as given, so callers must bring it within the panel's bounds first, as the
  // drag and key helpers do.
  const setWidth = useCallback(
    (panel: PanelId, width: number) => {
      if (panel === 'chat') setChatSizedByHand(true)
      if (panel === 'sidebar' && isCollapsed) setIsCollapsed(false)
      change({ [PANEL_WIDTH_FIELDS[panel]]: width })
    },
    [change, isCollapsed, setIsCollapsed],
  )

  const { draggingPanel, beginDrag } = usePanelDrag((drag, clientX) => {
    const step = panelDragStepOf(drag, clientX)
    if (step === 'wait') return 'go-on'
    // The remaining strings fold or unfold the sidebar and end the drag. Its stored width is not
    // touched, so it comes back as wide as it was.
    if (typeof step === 'string') {
      setIsCollapsed(step === 'collapse-sidebar')
      return 'end'
    }
    setWidth(drag.panel, step.width)
    return 'go-on'
  })

  const value = useMemo<WorkspacePanelsValue>(
    () => ({
      ...panels,
      draggingPanel,
      // Width and collapsed state are taken once, at the press. Each move is measured from there,
      // so rounding and bounds do not add up along the way.
      startDrag: (panel, event) => {
        event.preventDefault()
        beginDrag({
          panel,
          startX: event.clientX,
          startWidth: panels[PANEL_WIDTH_FIELDS[panel]],
          wasSidebarCollapsed: isCollapsed,
        })
      },
      resetWidth: (panel) => {
        // The chat has no fixed width to return to: clearing the flag runs the fitting effect
        // again. In a window of 1440 with a sidebar of 240 that gives 341.
        if (panel === 'chat') return setChatSizedByHand(false)
        const field = PANEL_WIDTH_FIELDS[panel]
        change({ [field]: WORKSPACE_PANEL_DEFAULTS[field] })
        if (panel === 'sidebar') setIsCollapsed(false)
      },
      setWidth,
      setChatHidden: (isChatHidden) => change({ isChatHidden }),
      setEditorChatHidden: (isEditorChatHidden) => change({ isEditorChatHidden }),
    }),
    [panels, change, setWidth, draggingPanel, beginDrag, isCollapsed, setIsCollapsed],
  )
  return <WorkspacePanelsContext value={value}>{children}</WorkspacePanelsContext>
}

/** Follows the pointer from a press on a handle until it is released, or `onMove` ends the drag. */
function usePanelDrag(onMove: (drag: PanelDrag, clientX: number) => 'go-on' | 'end') {
  const [drag, setDrag] = useState<PanelDrag | null>(null)
  // Lets the listeners call the latest `onMove` while the effect depends on the drag alone.
  const follow = useEffectEvent(onMove)

  useEffect(() => {
    if (!drag) return
    // Clearing the drag runs the cleanup, which takes all three listeners off the window.
    const end = () => setDrag(null)
    const move = ({ clientX }: PointerEvent) => {
      if (follow(drag, clientX) === 'end') end()
    }
    window.addEventListener('pointermove', move)
    // The browser cancels a touch that it takes over for scrolling or a gesture.
    window.addEventListener('pointerup', end)
    window.addEventListener('pointercancel', end)
    return () => {
      window.removeEventListener('pointermove', move)
      window.removeEventListener('pointerup', end)
      window.removeEventListener('pointercancel', end)
    }
  }, [drag])
  // `beginDrag` is the state setter itself, whose identity is stable, so it does not renew the
  // context value.
  return { draggingPanel: drag?.panel ?? null, beginDrag: setDrag }
}
