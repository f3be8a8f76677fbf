/*
 * Reads what a saved Lottie clip says about its animation: the asset id, the inline JSON and the
 * changes made to it. A caller gets the animation first and asks for overrides only if there is
 * one.
 */
import type { LottieOverride } from '@kavrix/editor-document'
import { lottieImportIssueCode, parseInlineLottie } from '@kavrix/engine/lottie-document'

import type { ReportIssue } from '../issues/index.ts'
import { applyLottieProperties } from '../lottie/index.ts'
import { listOf, type SavedRecord } from '../saved-values.ts'
import type { ScopePalette } from './saved-palettes.ts'

/**
 * One asset per clip, even where two clips hold the same animation. The prefix marks the id as
 * made from a clip id.
 */
export function lottieAssetIdOf(clipId: string): string {
  return `lottie:${clipId}`
}

/** Nothing while the animation still lies behind a web address. */
export function inlineAnimationOf({ dataUrl }: SavedRecord): unknown {
  return typeof dataUrl === 'string' ? parseInlineLottie(dataUrl) : undefined
}

/** Reports with paths relative to the clip. */
export function readLottieOverrides(
  animation: unknown,
  { properties, icon }: SavedRecord,
  { authoring }: ScopePalette,
  report: ReportIssue,
): LottieOverride[] {
  const { overrides, issues } = applyLottieProperties(
    animation,
    listOf(properties),
    authoring,
    typeof icon === 'string' ? icon : undefined,
  )
  // Issues do not discard the result: the overrides that were obtained are still returned.
  for (const { code, path, message } of issues) {
    report({ code: lottieImportIssueCode(code), path, message })
  }
  return overrides
}
