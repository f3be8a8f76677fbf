export { EditorPage } from './editor-page.tsx'
export { NativeEditorRoute } from './native-editor-route.tsx'
