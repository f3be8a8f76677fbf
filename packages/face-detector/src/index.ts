export type { FaceDetector } from './face.ts'
export { openFaceDetector } from './page/open-face-detector.ts'
