export { useEditorShortcuts } from './use-editor-shortcuts.ts'
