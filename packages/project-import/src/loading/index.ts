export {
  type ImportLoaders,
  type ImportResult,
  importStoredProject,
  importStoredProjectSync,
  type SyncImportResult,
} from './import-stored-project.ts'
export {
  type LoadedProject,
  loadSavedProject,
  type OpeningIssue,
  type SavedProjectLoaders,
} from './load-saved-project.ts'
export type { MediaRequest } from './stored-media-source.ts'
