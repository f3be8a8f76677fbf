export { EditorNavbar } from './editor-navbar.tsx'
