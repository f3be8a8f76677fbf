/** A worker that answers every `FileHashRequest` with `FileHashReply` messages. */
export function startFileHashWorker(): Worker {
  return new Worker(new URL('./file-hash.worker.ts', import.meta.url), { type: 'module' })
}
