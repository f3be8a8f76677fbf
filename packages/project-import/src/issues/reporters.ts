import { type ImportIssue, issueKeyOf, type ReportIssue } from './import-issue.ts'

/** Appends to a list every issue that it does not hold yet. */
export function createReporter(issues: ImportIssue[]): ReportIssue {
  const known = new Set(issues.map(issueKeyOf))
  return (issue) => {
    const key = issueKeyOf(issue)
    if (known.has(key)) return
    known.add(key)
    issues.push(issue)
  }
}

/** For findings whose paths are relative to the record at `base`. */
export function reporterBelow(
  report: ReportIssue,
  base: string,
  details?: Record<string, unknown>,
): ReportIssue {
  return (issue) => {
    const { path = '' } = issue
    report({
      ...issue,
      path: path === '' || path.startsWith('[') ? base + path : `${base}.${path}`,
      ...(details && { details: { ...issue.details, ...details } }),
    })
  }
}
