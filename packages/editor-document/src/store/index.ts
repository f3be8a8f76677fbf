export {
  createEditorDocumentStore,
  type EditorDocumentSnapshot,
  type EditorDocumentStore,
} from './document-store.ts'
