/** Gives the page its sidebar width before the first paint; the sidebar's provider keeps the entry. */
export const sidebarBootScript = `(function () {
  var isCollapsed = false
  try { isCollapsed = localStorage.getItem('sidebar-collapsed') === 'true' } catch (error) {}
  document.documentElement.setAttribute('data-sidebar', isCollapsed ? 'collapsed' : 'expanded')
})()`
