export * from './hook-style-picker.tsx'
export { teaserFlashAlpha } from './teaser-flash.ts'
export { useOriginalHook } from './use-original-hook.ts'
export { useSourceStill } from './use-source-still.ts'
