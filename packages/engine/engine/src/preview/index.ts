/** A composition on canvases, playing or paused. */

export { createNativePreview } from './controller/create-native-preview.ts'
export { EngineUnsupportedError } from './controller/native-preview.ts'
export type { NativePreview, PreviewSource, PreviewView } from './controller/native-preview.ts'
export { isMissingMediaFailure } from './controller/readiness.ts'
export { missingMediaUsesOf } from './runtime/index.ts'
