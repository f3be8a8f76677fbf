export { fetchMediaBlob, fetchMediaJson, readMediaSize } from './media-files.ts'
