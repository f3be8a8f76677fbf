export type { FaceDetector, FoundFace } from './face.ts'
export { openFaceDetector } from './page/open-face-detector.ts'
