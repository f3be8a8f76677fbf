export {
  buildCollectionResults,
  orientationFromSize,
  projectOriginKind,
  projectVideoUrl,
  scaleScore,
} from './build-results.ts'
export { CLIP_SORTS, type ClipSort, sortClipResults } from './clip-order.ts'
export * from './collection-result.ts'
export { matchesResultSearch } from './result-search.ts'
