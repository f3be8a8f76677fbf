export { downloadFile, type DownloadOptions, downloadToFile } from './download-file.ts'
export { fileNameFromUrl } from './file-name-from-url.ts'
