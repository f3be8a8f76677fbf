export { checkCustomDataKeys, checkKnownFields, invalidStored } from './field-checks.ts'
export {
  dedupeImportIssues,
  errorMessageOf,
  type ImportIssue,
  issueKeyOf,
  type RatedImportIssue,
  type ReportIssue,
} from './import-issue.ts'
export { type IssuePathMap, joinIssuePath, remapIssuePaths } from './issue-paths.ts'
export { type ImportIssueCode, type ImportIssueSeverity, importIssueSeverity } from './severity.ts'
