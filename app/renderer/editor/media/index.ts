/** How media enter the editor. The lists that show them are in `grids` and `library`. */

export * from './intake/index.ts'
export { LightCopyExportDialog } from './light-copies/light-copy-export-dialog.tsx'
export { LightCopyNotice } from './light-copies/light-copy-notice.tsx'
export { useLightCopyOriginalName } from './light-copies/light-copy-original.ts'
