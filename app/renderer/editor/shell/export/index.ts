export { EditorExportMenus } from './editor-export-menus.tsx'
