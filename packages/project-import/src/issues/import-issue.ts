import { type ImportIssueCode, type ImportIssueSeverity, importIssueSeverity } from './severity.ts'

/** A finding as a stage of the import raises it; the severity is added at the very end. */
export type ImportIssue = {
  code: ImportIssueCode
  /** The place in the stored document; the empty text is the document itself. */
  path?: string
  message: string
  details?: Record<string, unknown>
}

export type ReportIssue = (issue: ImportIssue) => void

export type RatedImportIssue = ImportIssue & { severity: ImportIssueSeverity }

/** What makes two findings the same one; their details do not. */
export function issueKeyOf({ code, path, message }: ImportIssue): string {
  return JSON.stringify([code, path, message])
}

export function dedupeImportIssues(issues: readonly ImportIssue[]): RatedImportIssue[] {
  const rated = new Map<string, RatedImportIssue>()
  for (const issue of issues) {
    const key = issueKeyOf(issue)
    if (!rated.has(key)) rated.set(key, { ...issue, severity: importIssueSeverity[issue.code] })
  }
  return [...rated.values()]
}

export function errorMessageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}
