import type { OpeningIssue } from '@kavrix/project-import'

import { reportError } from '../../foundation/error-reporting/index.ts'

/** Whether saving would lose something of the project as it was stored. */
export function isBlockingImportIssue({ severity, code }: OpeningIssue): boolean {
  return severity === 'error' && code !== 'video-clip-gif-media'
}

export function logImportIssues(issues: readonly OpeningIssue[]): void {
  for (const { severity, code, message, path, details } of issues) {
    const text = `[native editor import] ${severity} ${code}: ${message}`
    if (severity === 'intentional-difference') {
      const tags = { importIssue: code, importIssueSeverity: severity }
      reportError({ message: text, level: 'info', tags, extra: { path, details } })
    } else {
      console[severity === 'error' ? 'error' : 'warn'](text, path ?? '', details ?? '')
    }
  }
}
