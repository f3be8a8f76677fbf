export type { ProposalLayout } from './composite-layout.ts'
export type { startCompositor } from './compositor.ts'
export { useCompositedStream } from './use-composited-stream.ts'
