/** A clip's document as the tools change it: shown at once, kept here, saved as checkpoints. */

export { ClipVersionDialog } from './clip-version-dialog.tsx'
export { useClipDocument } from './use-clip-document.ts'
export { useEditClipDocument } from './use-edit-clip-document.ts'
export { useFlushBeforeSending } from './use-flush-before-sending.ts'
