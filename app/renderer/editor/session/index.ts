/** The engine at work on a document: its media open and signed, its preview, its reports. */

export { type NativeEditorSession } from './editor-session.ts'
export { logMediaFailures, warnDroppedTransitions, warnMissingMedia } from './engine-log.ts'
export type { ReportUser } from './open-session.ts'
export { createTracedPreview, type PreviewTrace } from './traced-preview.ts'
export { useNativeEditorSession } from './use-native-editor-session.ts'
