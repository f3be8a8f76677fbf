/*
 * Bundles a placed clip with the conversion state and its reporters, so a converter needs one
 * value and problems are told at the clip's own path. Blend modes are read through that bundle: an
 * unknown mode is noted and dropped, while the clip itself carries on.
 */
import { BlendMode } from '@kavrix/editor-document'

import type { ImportIssueCode, ReportIssue } from '../../issues/index.ts'
import type { SavedRecord } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import type { PlacedClip } from '../saved-rows.ts'

/** A saved clip on its way to an item. */
export type ClipSource = PlacedClip & {
  state: ConversionState
  report: ReportIssue
  /** Reports at the clip's path followed by a suffix, and names the clip in the details. */
  note: (code: ImportIssueCode, suffix: string, message: string, details?: SavedRecord) => void
}

export function clipSourceOf(
  state: ConversionState,
  placed: PlacedClip,
  report: ReportIssue,
): ClipSource {
  const note: ClipSource['note'] = (code, suffix, message, details) =>
    report({
      code,
      path: placed.path + suffix,
      message,
      details: { clipId: placed.id, ...details },
    })
  return { ...placed, state, report, note }
}

export function isBlendMode(value: unknown): value is BlendMode {
  return BlendMode.options.some((mode) => mode === value)
}

export function readBlend(
  { note }: ClipSource,
  blend: unknown,
  refusal: string,
): BlendMode | undefined {
  if (isBlendMode(blend)) return blend
  // A missing or null mode is no mistake and stays silent, though the result is undefined just as
  // for an unknown one.
  if (blend !== undefined && blend !== null)
    note('unknown-blend-mode', '.blendMode', refusal, { blend })
  return undefined
}
