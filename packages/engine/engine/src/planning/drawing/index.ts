/** Where a plan meets the GPU. Every texture that a draw borrows is back when the draw ends. */

export { drawFramePlan } from './draw-frame-plan.ts'
