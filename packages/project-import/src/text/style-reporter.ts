import { reporterBelow, type ReportIssue } from '../issues/index.ts'

/** Reports below a style's path, and says which kind of style holds an unknown field. */
export function styleReporter(
  report: ReportIssue,
  prefix: string,
  clipId: string,
  noun: string,
): ReportIssue {
  const reportPart = reporterBelow(report, prefix, { clipId })
  return (finding) =>
    reportPart(
      finding.code === 'unknown-text-field'
        ? { ...finding, message: `Unrecognized ${noun} field ${finding.details?.field}` }
        : finding,
    )
}
