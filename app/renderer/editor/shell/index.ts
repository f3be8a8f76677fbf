export { NativeEditor, type NativeEditorProps } from './native-editor.tsx'
