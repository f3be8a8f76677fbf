export { TextStyleToolbar } from './text-style-toolbar.tsx'
