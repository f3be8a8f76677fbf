export { encodeChunkBatch, groupChunksBySize } from './chunk-batch.ts'
export type { NumberedChunk } from './chunk-batch.ts'
export type {
  SessionRecord,
  SessionTraceMessage,
  SessionTraceNotice,
  SignedPiece,
  SignedUpload,
  TraceCredentials,
} from './messages.ts'
export { startSessionTraceWorker } from './start-worker.ts'
