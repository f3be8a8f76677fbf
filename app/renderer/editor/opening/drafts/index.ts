export { EditorDraftDialogs } from './editor-draft-dialogs.tsx'
export type { OpenedDraft } from './open-draft.ts'
export { useDraftSessionQuery } from './use-draft-session-query.ts'
export { type LoadLatest, useEditorDraft } from './use-editor-draft.ts'
