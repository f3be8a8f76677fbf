export { videoFileNameOf } from './video-file-name.ts'
export { showDownloadFailure } from './save-to-downloads.ts'
export { type DownloadFile, useDownloadFile } from './use-download-file.ts'
