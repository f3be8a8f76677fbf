export { type DemoMenuEntry, DemoSidebarEntries } from './demo-sidebar-entries.tsx'
