export { shortcutCommandFor } from './shortcut-commands.ts'
export { useEditorShortcuts } from './use-editor-shortcuts.ts'
