export { encodeChunkBatch, groupChunksBySize } from './chunk-batch.ts'
export type {
  SessionTraceMessage,
  SessionTraceNotice,
  SignedPiece,
  SignedUpload,
  TraceCredentials,
} from './messages.ts'
export { startSessionTraceWorker } from './start-worker.ts'
