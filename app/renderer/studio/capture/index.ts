export { portraitCrop, type SetupCheck, toCropBox } from './checks/index.ts'
export type { ProposalLayout } from './composite/index.ts'
export { type ProposalRecorder, useProposalRecorder } from './recorder/index.ts'
export * from './script/index.ts'
export {
  type FinishedRecording,
  type RecordedPart,
  type RecordedTake,
  takesToFiles,
  totalDurationMs,
  wordsExcerpt,
} from './takes/index.ts'
