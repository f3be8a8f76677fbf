import type {
  Composition,
  EditorDocument,
  MediaReference,
  ProjectEdit,
} from '@kavrix/editor-document'
import type { MediaOpenError } from '@kavrix/engine'

import type { MediaIntake } from '../intake/index.ts'
import type { NativeEditorSession } from '../session/index.ts'
import type { EditorSelection } from './editor-selection.ts'
import type { SidePanelId } from './side-panel-ids.ts'

export type MediaFailure = MediaOpenError

type EditorHostMedia = {
  uploads: MediaIntake
  /** Gives the id under which the document holds the medium, which may be an earlier one's. */
  import: (reference: MediaReference) => Promise<string>
  remove: (assetId: string) => void
  /** Not while a background, text or effect needs it, or would after an undo. */
  canRemove: (assetId: string) => boolean
  /** Marks a clip, or without one the canvas, as being worked on for as long as the task runs. */
  processing: <Result>(task: () => Promise<Result>, clipId?: string) => Promise<Result>
}

/**
 * How every surface of the editor reads and changes the project. The record is replaced whenever
 * one of its values changes; its operations always act on the newest document.
 */
export type EditorHost = {
  document: EditorDocument
  project: Composition
  storageProjectId: string
  /** Absent while the engine opens, and when it could not. */
  editor: NativeEditorSession | undefined
  mediaFailures: readonly MediaFailure[]
  /** An older project of which an edit would lose something: it plays and exports as it is. */
  isViewOnly: boolean
  selection: EditorSelection
  select: (selection: EditorSelection) => void
  applyToAllFramings: boolean
  setApplyToAllFramings: (appliesToAll: boolean) => void
  /** Shows the task's failure in the editor's error line. */
  run: (task: () => unknown) => void
  media: EditorHostMedia
  /** One undo step. */
  apply: (edit: ProjectEdit) => void
  /** Shows what an edit would do; without one, the document again. */
  draft: (edit?: ProjectEdit) => void
  /** Keeps what is still being typed on this computer, in case the page dies; no undo step. */
  keepTyped: (edit?: ProjectEdit) => void
  editText: (itemId: string) => void
  openPanel: (id: SidePanelId) => void
  canOpenPanel: (id: SidePanelId) => boolean
}

/** All that a side panel is given. */
export type SidePanelProps = { host: EditorHost; onClose: () => void }
