/** B-roll on its way into a clip. The jobs outlive the tool and the page that started them. */

export {
  type BrollFile,
  type BrollVideoFile,
  isBrollFileType,
  playableFileOf,
  probeBrollFile,
} from './b-roll-file.ts'
export { BrollUploadJobs } from './b-roll-upload-jobs.tsx'
export {
  type BrollJob,
  type BrollSlot,
  type BrollUploadStore,
  type CanvasImport,
  createBrollUploadStore,
} from './b-roll-upload-store.ts'
export { heldBrolls } from './held-b-rolls.ts'
