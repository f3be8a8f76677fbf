/*
 * Binds the loader of Lottie animations into the two ways of opening media, one asset or a whole
 * project, so that callers need not pass it. The project opener goes through the same bound
 * function for the references that resolve to a location.
 */
import type { MediaReference } from '@kavrix/editor-document'

import { openMediaWith } from './open-media-asset.ts'
import type { LoadLottieAsset } from './open-media-asset.ts'
import { openProjectMediaWith } from './open-project-media.ts'
import type { OpenMediaAsset, ProjectMedia, ResolveMedia } from './open-project-media.ts'

export type MediaOpener = {
  openMediaAsset: OpenMediaAsset
  openProjectMedia: (
    references: readonly MediaReference[],
    resolve: ResolveMedia,
    options?: { signal?: AbortSignal },
  ) => Promise<ProjectMedia>
}

/** Animations are loaded by the part of the engine that plays them. */
export const createMediaOpener = (collaborators: {
  loadLottieAsset: LoadLottieAsset
}): MediaOpener => {
  const openMediaAsset: OpenMediaAsset = (reference, location, signal) =>
    openMediaWith(collaborators.loadLottieAsset, reference, location, signal)
  return {
    openMediaAsset,
    // Options that are left out arrive as undefined, which openProjectMediaWith replaces with an
    // empty object.
    openProjectMedia: (references, resolve, options) =>
      openProjectMediaWith(openMediaAsset, references, resolve, options),
  }
}
