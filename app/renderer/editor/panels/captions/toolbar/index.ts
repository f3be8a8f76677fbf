export { CaptionStyleToolbar } from './caption-style-toolbar.tsx'
