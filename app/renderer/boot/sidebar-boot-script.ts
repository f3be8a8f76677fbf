import { SIDEBAR_STORAGE_KEY } from '../shell/sidebar-state/collapse-state.ts'

/** Gives the page its sidebar width before the first paint; the sidebar's provider keeps the entry. */
export const sidebarBootScript = `(function () {
  var isCollapsed = false
  try { isCollapsed = localStorage.getItem(${JSON.stringify(SIDEBAR_STORAGE_KEY)}) === 'true' } catch (error) {}
  document.documentElement.setAttribute('data-sidebar', isCollapsed ? 'collapsed' : 'expanded')
})()`
