export { LightCopyExportDialog } from './light-copy-export-dialog.tsx'
export { LightCopyNotice } from './light-copy-notice.tsx'
export { useLightCopyOriginalName } from './light-copy-original.ts'
export { useLightCopyQuestion } from './use-light-copy-question.tsx'
