import type { CreationSuggestion } from '../../features/conversations/index.ts'
import { isVideoFile, probeDurationMsOrNull } from '../../features/uploads/index.ts'

const MINUTE_MS = 60_000
const EDIT_LIMIT_MS = 20 * MINUTE_MS
const CLIPS_MINIMUM_MS = 5 * MINUTE_MS

export type DurationRuleViolation = { suggestion: CreationSuggestion; minutes: number }

export function durationRuleViolation(
  suggestion: CreationSuggestion,
  durationMs: number,
): DurationRuleViolation | null {
  const isBroken =
    suggestion === 'edit'
      ? durationMs > EDIT_LIMIT_MS
      : durationMs > 0 && durationMs < CLIPS_MINIMUM_MS
  return isBroken ? { suggestion, minutes: Math.max(1, Math.round(durationMs / MINUTE_MS)) } : null
}

/** A video whose duration cannot be read passes. */
export async function checkDurationRule(
  suggestion: CreationSuggestion,
  files: readonly File[],
): Promise<DurationRuleViolation | null> {
  const durations = await Promise.all(files.filter(isVideoFile).map(probeDurationMsOrNull))
  return (
    durations
      .map((durationMs) => durationRuleViolation(suggestion, durationMs ?? 0))
      .find(Boolean) ?? null
  )
}
