export { downloadFile, downloadToFile } from './download-file.ts'
export { fileNameFromUrl } from './file-name-from-url.ts'
