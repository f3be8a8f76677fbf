import type { MediaReference } from '@kavrix/editor-document'

import { RangeReadError } from '../bytes/index.ts'
import { AudioUndecodableError, MediaUnsupportedError } from '../containers/index.ts'
import { checkCodecSupport } from './codec-support.ts'
import type { MediaLocation } from './open-media-asset.ts'
import type { OpenedMedia } from './opened-media.ts'

/** What a resolver knows of one reference: where it is, or why it is not to be had. */
export type MediaResolution =
  | (MediaLocation & { missing?: undefined })
  | { missing: string; code: string }

export type MediaOpenError = {
  assetId: string
  code: string
  message: string
  codec?: string
  retryable?: true
}

export type ProjectMedia = {
  /** By asset id. */
  media: Map<string, OpenedMedia>
  /** Asset ids that cannot be shown, with the reason. */
  missingMedia: Map<string, string>
  /** Also names media that opened with a sound that cannot be decoded. */
  errors: MediaOpenError[]
}

export type OpenMediaAsset = (
  reference: MediaReference,
  location: MediaLocation,
  signal?: AbortSignal,
) => Promise<OpenedMedia>

export type ResolveMedia = (reference: MediaReference) => MediaResolution | Promise<MediaResolution>

const errorOf = (assetId: string, failure: unknown): MediaOpenError => {
  const message = failure instanceof Error ? failure.message : String(failure)
  if (failure instanceof AudioUndecodableError) {
    const { codec } = failure
    return { assetId, code: 'undecodable-audio', message, ...(codec !== undefined && { codec }) }
  }
  if (failure instanceof MediaUnsupportedError) {
    return { assetId, code: 'media-unsupported', message }
  }
  const isRetryable = failure instanceof RangeReadError && failure.retryable
  return { assetId, code: 'unreadable-media', message, ...(isRetryable && { retryable: true }) }
}

const markMissing = ({ missingMedia, errors }: ProjectMedia, error: MediaOpenError): void => {
  errors.push(error)
  missingMedia.set(error.assetId, `${error.code}: ${error.message}`)
}

/** A video whose picture can be decoded opens, even if its sound cannot. */
const takeOpened = async (project: ProjectMedia, opened: OpenedMedia): Promise<void> => {
  const { assetId } = opened
  const issues = await checkCodecSupport([opened])
  if (issues.length > 0) {
    const error = {
      assetId,
      code: 'codec-unsupported',
      message: issues.map(({ message }) => message).join('; '),
      codec: issues.map(({ codec }) => codec).join(', '),
    }
    if (issues.some(({ track }) => track === 'video')) {
      markMissing(project, error)
      return
    }
    project.errors.push(error)
  }
  project.media.set(assetId, opened)
}

/** Opens all media of a project at once; one that fails does not stop the others. */
export const openProjectMediaWith = async (
  openMediaAsset: OpenMediaAsset,
  references: readonly MediaReference[],
  resolve: ResolveMedia,
  { signal }: { signal?: AbortSignal } = {},
): Promise<ProjectMedia> => {
  const project: ProjectMedia = { media: new Map(), missingMedia: new Map(), errors: [] }
  const openOne = async (reference: MediaReference): Promise<void> => {
    const { id: assetId } = reference
    try {
      const resolution = await resolve(reference)
      signal?.throwIfAborted()
      if (resolution.missing !== undefined) {
        markMissing(project, { assetId, code: resolution.code, message: resolution.missing })
        return
      }
      await takeOpened(project, await openMediaAsset(reference, resolution, signal))
    } catch (failure) {
      if (signal?.aborted) throw failure
      markMissing(project, errorOf(assetId, failure))
    }
  }
  await Promise.all(references.map(openOne))
  signal?.throwIfAborted()
  return project
}
