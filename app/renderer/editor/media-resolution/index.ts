/** From a document's media references to addresses that the engine can read. */

export { createMediaResolver, createPlayerMediaResolver } from './create-media-resolver.ts'
export { createEditorMediaResolver } from './editor-media-resolver.ts'
export { preferLocalFiles } from './local-media.ts'
export { describeMediaAsset, mediaDurationLookup, probeMediaDuration } from './media-facts.ts'
export {
  createMediaUrlResolver,
  type MediaResolver,
  mediaUrlMinRefreshMs,
  type MediaUrlResolver,
  type ResolveMediaPaths,
} from './media-url-resolver.ts'
export { mediaStoragePath, savedStoragePaths } from './storage-paths.ts'
