/*
 * Runs a preset conversion while gathering what it reports, and names such findings to the user in
 * one alert toast.
 */
import type { ImportIssue } from '@kavrix/project-import'

import { showToast } from '../../../design-system/index.ts'

export type PresetFinding = ImportIssue

/** Collects what a conversion reports, and fails with it when there is no result. */
export function convertPreset<Result>(
  convert: (report: (finding: PresetFinding) => void) => Result | undefined,
): { result: Result; findings: PresetFinding[] } {
  const findings: PresetFinding[] = []
  const result = convert((finding) => findings.push(finding))
  // Findings may come along with a result, so undefined alone counts as failure.
  if (result !== undefined) return { result, findings }
  throw new Error(findings.map(({ code, message }) => `${code}: ${message}`).join('; '))
}

export function reportPresetFindings(name: string, findings: readonly { code: string }[]): void {
  if (findings.length === 0) return
  // The set names a code once, however many findings carry it.
  const codes = new Set(findings.map(({ code }) => code))
  showToast({ status: 'alert', title: name, description: [...codes].join(', ') })
}
