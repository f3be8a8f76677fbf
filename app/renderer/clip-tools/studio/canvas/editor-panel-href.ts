/** The editor's link, opening on a panel with these items selected. */
export function editorPanelHref(href: string, tool: string, itemIds: readonly string[]): string {
  const [path, search] = href.split('?')
  const query = new URLSearchParams(search)
  query.set('initialTool', tool)
  query.delete('initialItem')
  for (const id of itemIds) query.append('initialItem', id)
  return `${path}?${query}`
}
