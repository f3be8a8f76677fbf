export {
  buildCollectionResults,
  orientationFromSize,
  projectOriginKind,
  projectVideoUrl,
  scaleScore,
} from './build-results.ts'
export { ClipNumber } from './clip-number.tsx'
export { type ClipSort, clipSortsFor, sortClipResults } from './clip-order.ts'
export * from './collection-result.ts'
export { matchesResultSearch } from './result-search.ts'
