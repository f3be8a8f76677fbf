export { type ProposalRecorder, useProposalRecorder } from './use-proposal-recorder.ts'
