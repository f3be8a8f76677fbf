/** What surrounds a preview: opening its media, reporting its errors, recording its trace. */

export { readMediaSeconds, readMediaSize } from './media-measures.ts'
export { openMediaAsset, openProjectMedia } from './media-opener.ts'
export { createEngineErrorReporter } from './reports/engine-error-reporter.ts'
export type { EngineErrorReporter } from './reports/engine-error-reporter.ts'
export { startSessionTrace } from './traces/session-trace.ts'
export type { TraceAccount } from './traces/trace-page.ts'
