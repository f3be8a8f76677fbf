export { commitDraft, draftEdit, editOf, isInProject, newestProjectOf } from './draft-edits.ts'
export type { EditorHost, SidePanelProps } from './editor-host.ts'
export { type EditorSelection, emptySelection, hasSelection } from './editor-selection.ts'
export {
  type EditorServices,
  EditorServicesProvider,
  type ExportedProject,
  isProjectMode,
  type LibraryMedia,
  type LibraryUpload,
  type ProjectLibrary,
  useEditorServices,
  useMediaStorage,
} from './editor-services.tsx'
export type { MissingMediaMarks } from './missing-media-marks.ts'
export { hiddenToolsFor, type SidePanelId } from './side-panel-ids.ts'
export { SERVICE_UNREACHABLE, useActionFailure } from './use-action-failure.ts'
export { type HostedEditor, type ProcessingMark, useEditorHost } from './use-editor-host.ts'
export { createDocumentOperations } from './document-operations.ts'
export { finishTyping } from './finish-typing.ts'
export { useLacksDesktopRoom } from './use-lacks-desktop-room.ts'
export { selectedIdsOf, singleSelectedItem } from './selected-item.ts'
