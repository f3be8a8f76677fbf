export { type DemoId, demoOf, isDemoId } from './demo-menu.ts'
export { type DemoClip, type DemoSource, sourceAddressesOf } from './demo-sources.ts'
export { EDIT_LOOK_SLUGS, type EditLook, editLookOf } from './edit-looks.ts'
export { SidebarDemos } from './sidebar-demos.tsx'
