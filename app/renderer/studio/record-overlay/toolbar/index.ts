export { OrientationToggle } from './orientation-toggle.tsx'
export { RecorderToolbar } from './recorder-toolbar.tsx'
