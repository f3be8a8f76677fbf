export { CropPanel, PositionPanel } from './placement-panels.tsx'
export { type SelectedBoxes, useSelectedItemsAtPlayhead } from './selected-boxes.ts'
export { degreesOf, radiansOf, scaleAndTurn } from './box-changes.ts'
export { visibleFractionsOf } from './zoom-window.ts'
