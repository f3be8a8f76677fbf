import type { ReportIssue } from '../issues/index.ts'

/** Places the findings about one part of a clip below that part's path, and names the clip. */
export function partReporter(report: ReportIssue, prefix: string, clipId: string): ReportIssue {
  return ({ path, details, ...finding }) =>
    report({
      ...finding,
      path: path ? `${prefix}.${path}` : prefix,
      details: { ...details, clipId },
    })
}

/** Also says which kind of style holds an unknown field. */
export function styleReporter(
  report: ReportIssue,
  prefix: string,
  clipId: string,
  noun: string,
): ReportIssue {
  const reportPart = partReporter(report, prefix, clipId)
  return (finding) =>
    reportPart(
      finding.code === 'unknown-text-field'
        ? { ...finding, message: `Unrecognized ${noun} field ${finding.details?.field}` }
        : finding,
    )
}
