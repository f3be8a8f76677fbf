export { isBlockingImportIssue, logImportIssues } from './import-issues.ts'
export { type LocalOriginals, useLocalOriginals } from './use-local-originals.ts'
