export type { FaceDetector } from './face.ts'
export { createFaceDetector } from './page/create-face-detector.ts'
