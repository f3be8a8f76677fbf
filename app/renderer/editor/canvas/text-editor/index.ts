export { CanvasTextEditor } from './canvas-text-editor.tsx'
export { richTextSnapshot } from './rich-text-snapshot.ts'
export { textStyleToCss } from './text-css.ts'
export { textEditingSelection } from './text-editing-selection.ts'
