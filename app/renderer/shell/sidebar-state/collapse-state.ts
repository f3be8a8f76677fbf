import { storedText } from '../../foundation/stored-values/index.ts'

/** Who wants the sidebar collapsed: the person, and callers that hold it so for a while. */
export type CollapseState = { isOwnCollapsed: boolean; holds: readonly symbol[] }

export const SIDEBAR_STORAGE_KEY = 'sidebar-collapsed'
const storedChoice = storedText(SIDEBAR_STORAGE_KEY)

export function isCollapsedIn({ isOwnCollapsed, holds }: CollapseState): boolean {
  return isOwnCollapsed || holds.length > 0
}

export function readStoredCollapse(): CollapseState {
  return { isOwnCollapsed: storedChoice.read() === 'true', holds: [] }
}

export function storeCollapse(isCollapsed: boolean): void {
  storedChoice.write(String(isCollapsed))
}
