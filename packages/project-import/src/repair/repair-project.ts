import type { Composition } from '@kavrix/editor-document'

import type { ReportIssue } from '../issues/index.ts'
import { decodeAndRepair } from './decode-and-repair.ts'
import { migrateFonts } from './migrate-fonts.ts'

/** Makes an assembled project one that the editor accepts; nothing when that cannot be done. */
export function repairProject(
  assembled: Composition,
  report: ReportIssue,
): Composition | undefined {
  const decoded = decodeAndRepair(assembled, report)
  return decoded && migrateFonts(decoded, report)
}
