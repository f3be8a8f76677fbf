export { isBlockingImportIssue, logImportIssues } from './import-issues.ts'
export { type LoadedProject, loadSavedProject } from './load-saved-project.ts'
export { type LocalOriginals, useLocalOriginals } from './use-local-originals.ts'
