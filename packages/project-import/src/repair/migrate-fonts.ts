import { type Composition, mapHostedFonts } from '@kavrix/editor-document'

import type { ReportIssue } from '../issues/index.ts'

/** The decoded project with hosted families in place of the system ones, each change reported. */
export function migrateFonts(decoded: Composition, report: ReportIssue): Composition {
  const { project, renamed } = mapHostedFonts(decoded)
  for (const [from, to] of renamed) {
    const message = from
      ? `Font family "${from}" is a system family; the project now names the hosted family it draws with, "${to}"`
      : `A text names no font family; the project now names the family it is drawn with, "${to}"`
    report({ code: 'font-family-migrated', path: '', message, details: { from, to } })
  }
  return project
}
