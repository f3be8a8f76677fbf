import {
  ApiError,
  HighlightError,
  type HighlightMoment,
  MAX_MOMENT_MS,
} from '../../foundation/api/index.ts'

export const MAX_CUSTOM_MOMENTS = 50
export const MIN_MOMENT_MS = 500
const MIN_CLIP_MS = 1000

export type MomentProblem = 'invalid_moment' | 'too_many_moments' | 'save_failed'

/** Whether a clip can be made of it. */
export function isValidMomentLength({ startMs, endMs }: HighlightMoment): boolean {
  return endMs - startMs >= MIN_CLIP_MS && endMs - startMs <= MAX_MOMENT_MS
}

export function momentTier(score: number | null): 'top' | 'good' | 'fair' | null {
  if (score === null) return null
  if (score >= 90) return 'top'
  return score >= 75 ? 'good' : 'fair'
}

export function momentSaveErrorMessage(error: unknown): MomentProblem {
  const code = error instanceof HighlightError ? error.code : null
  if (code === 'InvalidHighlightMomentException') return 'invalid_moment'
  return code === 'TooManyHighlightMomentsException' ? 'too_many_moments' : 'save_failed'
}

export function momentUseErrorMessage(error: unknown): 'no_clip_yet' | 'use_failed' {
  const hasNoClip = error instanceof ApiError && error.code === 'CollectionHasNoClipException'
  return hasNoClip ? 'no_clip_yet' : 'use_failed'
}
