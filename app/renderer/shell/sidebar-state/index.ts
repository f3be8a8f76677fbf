export { SidebarPeekStateProvider, type SidebarPeekValue, useSidebarPeek } from './sidebar-peek.tsx'
export {
  ExpandedSidebarScope,
  SidebarProvider,
  type SidebarValue,
  useOptionalSidebar,
  useSidebar,
} from './sidebar-provider.tsx'
export { useSidebarShortcut } from './sidebar-shortcut.ts'
export { SidebarToggleButton } from './sidebar-toggle-button.tsx'
