export { checkCustomDataKeys, checkKnownFields, invalidStored } from './field-checks.ts'
export {
  dedupeImportIssues,
  errorMessageOf,
  type ImportIssue,
  type RatedImportIssue,
  type ReportIssue,
} from './import-issue.ts'
export { type IssuePathMap, joinIssuePath, remapIssuePaths } from './issue-paths.ts'
export { createReporter, reporterBelow } from './reporters.ts'
export { type ImportIssueCode, importIssueSeverity } from './severity.ts'
