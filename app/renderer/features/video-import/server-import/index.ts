export {
  DEFAULT_MAX_CONCURRENT_IMPORTS,
  IMPORT_FAILURE_MESSAGES,
  useImportFailureToast,
} from './import-failure.ts'
export { type ImportRange, type ImportRequest, importSocialVideo } from './import-social-video.ts'
export {
  EMPTY_IMPORT_VIDEO,
  importErrorToPage,
  type ImportStep,
  type ImportVideo,
  importVideoOf,
} from './import-step.ts'
export { type OnImported, type ServerImport, useServerImport } from './use-server-import.ts'
