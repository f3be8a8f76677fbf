/** What one frame shows, as plain data: planning touches neither the GPU nor a decoder. */

export { checkProjectMedia } from './check-project-media.ts'
export { ownerPlacement } from './clip-pose.ts'
export type * from './frame-plan.ts'
export { createFramePlanner, type FramePlanner } from './frame-planner.ts'
export { planBlurredBackdrop } from './plan-backdrops.ts'
export { planFrame } from './plan-frame.ts'
export type { CompositionSnapshot, MediaMap } from './project-media.ts'
export { displayBoxOf, powerOfTwoStep, renderScaleOf, visiblePartOf } from './scales.ts'
export type * from './source-demand.ts'
export { type MeasureText, textLayoutInput } from './text-input.ts'
