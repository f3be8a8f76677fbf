export type { ProposalLayout } from './composite-layout.ts'
export { useCompositedStream } from './use-composited-stream.ts'
