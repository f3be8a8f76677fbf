export { videoFileNameOf } from './video-file-name.ts'
