export { SidebarExtrasContext } from './sidebar-extras.ts'
export { SidebarFrame, useSidebarBesidePage } from './sidebar-frame.tsx'
export { SidebarExpandButton, SidebarPeekOverlay } from './sidebar-peek-overlay.tsx'
