/** The editing surface over the preview. */

export { CanvasStage } from './canvas-stage.tsx'
export { usePlayheadTime, useSessionValue } from './interaction/index.ts'
export { useOutsideDeselect } from './use-outside-deselect.ts'
