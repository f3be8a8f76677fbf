export { createMediaIntake, type MediaIntake } from './media-intake.ts'
export type { IntakeUpload } from './upload-list.ts'
export { acceptedUploadTypes, type UploadKind, uploadSizeLimit } from './upload-rules.ts'
