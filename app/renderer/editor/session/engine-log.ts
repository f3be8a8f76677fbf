import type { DroppedTransition } from '@kavrix/editor-document'
import {
  describeDevice,
  type MediaOpenError,
  type MissingMediaUse,
  type SilentAudioClip,
} from '@kavrix/engine'
import type { PreviewIssue } from '@kavrix/engine/playback'
import type { EngineErrorReporter } from '@kavrix/engine/session'

import { setReportContext } from '../../foundation/error-reporting/index.ts'

export function logMediaFailures(
  failures: readonly MediaOpenError[],
  reporter: EngineErrorReporter,
): void {
  reporter.mediaFailures(failures)
  for (const { code, assetId, message, retryable } of failures) {
    const outlook = retryable ? ' (may open later)' : ''
    console.warn(`[native editor media] ${code}${outlook}: ${assetId}: ${message}`)
  }
}

export function warnMissingMedia(
  uses: readonly MissingMediaUse[],
  reporter: EngineErrorReporter,
): void {
  reporter.missingMedia(uses)
  for (const { itemId, use, assetId, reason } of uses) {
    console.warn(
      `[native editor composition] missing-media: ${itemId} ${use} uses ${assetId} (${reason})`,
    )
  }
}

export function warnSilentClips(findings: readonly SilentAudioClip[], seen: Set<string>): void {
  for (const { code, itemId, assetId } of findings) {
    if (seen.has(itemId)) continue
    seen.add(itemId)
    console.warn(
      `[native editor composition] ${code}: ${itemId} plays ${assetId}, which has no audio track`,
    )
  }
}

export function warnPreviewErrors(
  issues: readonly PreviewIssue[],
  seen: Set<string>,
  reporter: EngineErrorReporter,
): void {
  reporter.previewErrors(issues)
  for (const { code, message, assetId, itemId, retryable } of issues) {
    const key = JSON.stringify([code, assetId, itemId])
    if (seen.has(key)) continue
    seen.add(key)
    const line = `[native editor preview] ${code}${retryable ? ' (retrying)' : ''}: ${message}`
    console.warn(line, { assetId, itemId, device: describeDevice() })
  }
}

export function warnDroppedTransitions(dropped: readonly DroppedTransition[]): void {
  for (const { clipId, transition, reason } of dropped) {
    const name = transition.presetId ?? 'out'
    console.warn(
      `[native editor edit] transition-dropped: ${clipId} lost its ${name} transition (${reason})`,
    )
  }
}

export function tagEngineDevice(): void {
  setReportContext('engineDevice', describeDevice)
}
