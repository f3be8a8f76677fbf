export {
  type DemoMenuEntry,
  DemoSidebarEntries,
  type DemoSidebarEntriesProps,
} from './demo-sidebar-entries.tsx'
export { useDemoShowcasePath } from './use-demo-showcase-path.ts'
