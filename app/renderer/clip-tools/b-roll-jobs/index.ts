/** B-roll on its way into a clip. The jobs outlive the tool that started them. */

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
  type BrollUploadStore,
  createBrollUploadStore,
} from './b-roll-upload-store.ts'
