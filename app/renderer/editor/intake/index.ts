export { createMediaIntake, type MediaIntake } from './media-intake.ts'
export { type IntakeUpload, leaveToList } from './upload-list.ts'
export { acceptedUploadTypes, type UploadKind, uploadSizeLimit } from './upload-rules.ts'
