export { RangeReadError } from './byte-source.ts'
export type { ByteRange, ByteSource } from './byte-source.ts'
export { isDataUrl, openDataSource } from './data-source.ts'
export { joinBytes } from './join-bytes.ts'
export { createHttpRangeSource } from './http-range-source.ts'
export { onReadRetry } from './read-retries.ts'
export { readSourceRange } from './source-reads.ts'
export {
  beginRangeDemandPass,
  createRangeRuntime,
  demandRange,
  disposeRangeRuntime,
  endRangeDemandPass,
  forgetFailedReads,
  keepRanges,
  readOn,
  readRange,
} from './range-runtime.ts'
export type { Due } from './range-runtime.ts'
export { rangeKey } from './range-entry.ts'
export type { RangeRuntime } from './range-entry.ts'
export {
  endBlockOf,
  isRangeInMemory,
  trimBlockCaches,
  withBlockCache,
} from './block-cache/block-cache.ts'
export { trimMemoryBlocks } from './block-cache/memory-blocks.ts'
export { BlockCacheError, onBlockCacheError } from './block-cache/block-cache-error.ts'
