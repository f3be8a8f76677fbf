/** One for each page: it owns the queues of the page's sessions. */
export const startSessionTraceWorker = (): Worker =>
  new Worker(new URL('./worker/session-trace.worker.ts', import.meta.url), { type: 'module' })
