export {
  createDesktopApp,
  type DesktopApp,
  DesktopAppContext,
  type GoogleAuthorization,
  useDesktopApp,
  WEB_PAGE_APP,
} from './desktop-app.ts'
export { type MediaStorage, usePlatformMediaStorage } from './media-storage.ts'
export { type ExportTarget, type LocalExportFiles } from './local-export-files.ts'
