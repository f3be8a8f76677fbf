/*
 * Holds the rules for panel widths as plain functions and tables, apart from React. The provider
 * and the handle ask here what a drag, a key or a window size makes of a width, and apply the
 * answer themselves. Results that carry a width lie within the panel's bounds. Storage is touched
 * only by the load and save functions.
 */
import { storedRecord } from '../../foundation/stored-values/index.ts'

export type PanelId = 'sidebar' | 'chat' | 'editorChat'

export type WorkspacePanels = {
  sidebarWidth: number
  chatWidth: number
  editorChatWidth: number
  isChatHidden: boolean
  isEditorChatHidden: boolean
}

/**
 * The chat's 512 is a mere starting value: the provider replaces it with a width fitted to the
 * window.
 */
export const WORKSPACE_PANEL_DEFAULTS: WorkspacePanels = {
  sidebarWidth: 240,
  chatWidth: 512,
  editorChatWidth: 380,
  isChatHidden: false,
  isEditorChatHidden: false,
}

/** In pixels, as every width here. */
export const WORKSPACE_PANEL_BOUNDS = {
  sidebar: { min: 200, max: 360 },
  chat: { min: 320, max: 640 },
  editorChat: { min: 300, max: 560 },
} as const satisfies Record<PanelId, { min: number; max: number }>

/**
 * Checked against `PanelId`, so a new panel without a width field does not compile.
 */
export const PANEL_WIDTH_FIELDS = {
  sidebar: 'sidebarWidth',
  chat: 'chatWidth',
  editorChat: 'editorChatWidth',
} as const satisfies Record<PanelId, keyof WorkspacePanels>

/** On the document's root, so that styles know the expanded width of a collapsed sidebar. */
export const SIDEBAR_WIDTH_VARIABLE = '--sidebar-expanded-width'

/**
 * Lies well under the minimum of 200. Between the two the sidebar stays at 200, and only a further
 * pull folds it.
 */
const SIDEBAR_COLLAPSE_BELOW = 140
const SIDEBAR_EXPAND_AFTER = 60
const KEY_STEP = 16
const CHAT_WIDTH_SHARE = 0.284
const COLLAPSED_SIDEBAR_WIDTH = 64
const storedPanels = storedRecord('kavrix:workspace-panels-v3')

function clampPanelWidth(panel: PanelId, width: number): number {
  const { min, max } = WORKSPACE_PANEL_BOUNDS[panel]
  // Rounds first, then applies the bounds, so the result is a whole number.
  return Math.min(Math.max(Math.round(width), min), max)
}

/**
 * The chat takes its share of what the sidebar leaves. At 1440 with a collapsed sidebar that is
 * (1440 − 64) × 0.284, or 391; very wide windows stop at 640.
 */
export function defaultChatWidthOf(
  windowWidth: number,
  isSidebarCollapsed: boolean,
  sidebarWidth: number,
): number {
  const sidebarSpace = isSidebarCollapsed ? COLLAPSED_SIDEBAR_WIDTH : sidebarWidth
  return clampPanelWidth('chat', (windowWidth - sidebarSpace) * CHAT_WIDTH_SHARE)
}

/**
 * A snapshot from the press; it does not change while the pointer moves.
 */
export type PanelDrag = {
  panel: PanelId
  startX: number
  startWidth: number
  wasSidebarCollapsed: boolean
}

export type PanelDragStep = 'expand-sidebar' | 'collapse-sidebar' | 'wait' | { width: number }

export function panelDragStepOf(drag: PanelDrag, clientX: number): PanelDragStep {
  const { panel, startX, startWidth, wasSidebarCollapsed } = drag
  // The editor's chat lies on the right: it grows towards the left.
  const distance = panel === 'editorChat' ? startX - clientX : clientX - startX
  // A collapsed sidebar takes no width from the drag: up to 60 pixels nothing happens, beyond that
  // it unfolds.
  if (panel === 'sidebar' && wasSidebarCollapsed) {
    return distance > SIDEBAR_EXPAND_AFTER ? 'expand-sidebar' : 'wait'
  }
  const width = startWidth + distance
  // Tested on the unbounded width, since after clamping it could never be under 200.
  if (panel === 'sidebar' && width < SIDEBAR_COLLAPSE_BELOW) return 'collapse-sidebar'
  return { width: clampPanelWidth(panel, width) }
}

/** What a key on a panel's handle makes of its width; nothing for keys that mean nothing there. */
export function panelWidthAfterKey(panel: PanelId, width: number, key: string): number | undefined {
  const { min, max } = WORKSPACE_PANEL_BOUNDS[panel]
  // Arrows move the edge, not the size: ArrowRight makes the editor's chat 16 narrower and the
  // other panels 16 wider.
  const stepToTheRight = panel === 'editorChat' ? -KEY_STEP : KEY_STEP
  switch (key) {
    case 'ArrowRight':
      return clampPanelWidth(panel, width + stepToTheRight)
    case 'ArrowLeft':
      return clampPanelWidth(panel, width - stepToTheRight)
    case 'Home':
      return min
    case 'End':
      return max
    default:
      return undefined
  }
}

/** Only what is hidden outlives a restart; widths begin with their defaults. */
export function loadWorkspacePanels(): WorkspacePanels {
  // The stored record may lack a flag or hold something else; anything but `true` counts as not
  // hidden.
  const { isChatHidden, isEditorChatHidden } = storedPanels.read()
  return {
    ...WORKSPACE_PANEL_DEFAULTS,
    isChatHidden: isChatHidden === true,
    isEditorChatHidden: isEditorChatHidden === true,
  }
}

export function saveWorkspacePanels({ isChatHidden, isEditorChatHidden }: WorkspacePanels): void {
  storedPanels.write({ isChatHidden, isEditorChatHidden })
}
