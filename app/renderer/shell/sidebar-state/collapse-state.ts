/** Who wants the sidebar collapsed: the person, and callers that hold it so for a while. */
export type CollapseState = { isOwnCollapsed: boolean; holds: readonly symbol[] }

export const SIDEBAR_STORAGE_KEY = 'sidebar-collapsed'

export function isCollapsedIn({ isOwnCollapsed, holds }: CollapseState): boolean {
  return isOwnCollapsed || holds.length > 0
}

export function readStoredCollapse(): CollapseState {
  try {
    return { isOwnCollapsed: localStorage.getItem(SIDEBAR_STORAGE_KEY) === 'true', holds: [] }
  } catch {
    return { isOwnCollapsed: false, holds: [] }
  }
}

export function storeCollapse(isCollapsed: boolean): void {
  try {
    localStorage.setItem(SIDEBAR_STORAGE_KEY, String(isCollapsed))
  } catch {
    // The choice then lasts as long as the page.
  }
}
