/*
 * Turns GPU, source, shader and media failures into preview issues. Each goes through `raiseIssue`
 * with the picture's own `errors` map, a key naming what failed, the cause or text that identifies
 * the failure, and a function that builds the issue. The key prefixes keep the kinds apart when
 * they concern the same item.
 */
import type { SourceDemand, SourceIssue } from '../../planning/index.ts'
import type { PreviewIssue } from '../intent/index.ts'
import { assetIdOf, raiseIssue } from '../runtime/index.ts'
import type { PlaybackWait, PreviewPicture, PreviewRuntime } from '../runtime/index.ts'

/**
 * Codes not listed here pass through `sourceIssue` unchanged.
 */
const MEDIA_CODES: Readonly<Record<string, string>> = {
  'source-read': 'media-read',
  decode: 'media-decode',
}

export const graphicsIssues = (
  { gpuFailure }: PreviewRuntime,
  { errors }: PreviewPicture,
): PreviewIssue[] => {
  // Without a recorded failure the list is empty, even if there are no graphics.
  if (!gpuFailure) return []
  const cause = gpuFailure.error
  const message = `Graphics unavailable: ${cause.message}`
  const issue = { code: 'gpu-unavailable', message, cause, retryable: true }
  return [raiseIssue(errors, 'gpu', cause, () => issue)]
}

export const sourceIssue = (
  { errors }: PreviewPicture,
  demand: SourceDemand,
  { code, message, cause, retryable }: SourceIssue,
): PreviewIssue =>
  raiseIssue(errors, `source:${demand.key}`, message, () => {
    const assetId = assetIdOf(demand)
    // Spreading `false` adds nothing, so a demand without an asset yields an issue with no
    // `assetId` property instead of an undefined one.
    const ids = { ...(assetId !== undefined && { assetId }), itemId: demand.key }
    return { code: MEDIA_CODES[code] ?? code, message, cause, retryable, ...ids }
  })

/** Shaders that failed and media that did not open: waiting mends neither. */
export const lastingIssues = (
  { errors }: PreviewPicture,
  { failed, missing }: PlaybackWait,
): PreviewIssue[] => [
  ...failed.map(({ id, message }) =>
    raiseIssue(errors, `shader:${id}`, message, () => ({
      code: 'shader',
      message: `Shader ${id} cannot be drawn: ${message}`,
      cause: new Error(message),
      retryable: false,
      itemId: id,
    })),
  ),
  ...missing.map(({ assetId, itemId, reason }) =>
    raiseIssue(errors, `missing:${itemId}:${assetId}`, reason, () => ({
      code: 'media-missing',
      message: `Media ${assetId} of ${itemId} could not be opened: ${reason}`,
      cause: new Error(reason),
      retryable: false,
      assetId,
      itemId,
    })),
  ),
]
