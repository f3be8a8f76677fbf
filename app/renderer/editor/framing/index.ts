/** One landscape source as a vertical split screen. The table alone is in `layouts`. */

export { FramingLayoutsPanel } from './framing-layouts-panel.tsx'
export { LayoutBoundaries } from './layout-boundaries.tsx'
export { useLayoutPreferencesSync } from './preferences/index.ts'
export * from './source-editor/index.ts'
