/** Files of this computer in projects that the service is to render. */
export { holdDocument } from './document-holders.ts'
export { completeRevision, type NameStoredMediaOf } from './complete-revision.ts'
