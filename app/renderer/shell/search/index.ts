export { CommandPalette } from './command-palette.tsx'
export { useSearchShortcutLabel } from './search-shortcut-label.ts'
export { useWorkspaceSearch, WorkspaceSearchProvider } from './workspace-search.tsx'
