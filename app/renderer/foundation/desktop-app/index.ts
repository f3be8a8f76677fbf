export {
  createDesktopApp,
  type DesktopApp,
  DesktopAppContext,
  type GoogleAuthorization,
  localMedia,
  useDesktopApp,
  WEB_PAGE_APP,
} from './desktop-app.ts'
export { type ExportTarget, type LocalExportFiles, localExportFiles } from './local-export-files.ts'
