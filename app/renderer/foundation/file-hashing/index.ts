export type { FileHashReply } from './file-hash-messages.ts'
export { hashFileContent } from './hash-file-content.ts'
export { startFileHashWorker } from './start-file-hash-worker.ts'
