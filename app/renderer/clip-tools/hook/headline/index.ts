/** The text that a clip opens with: where it is kept, where it stands, and its looks. */

export {
  type ClipRef,
  hookTextRef,
  moveClipToStart,
  removeClipByRef,
  textClipByRef,
  textHookRef,
} from './clip-refs.ts'
export * from './headline-clip.ts'
export * from './placement.ts'
export * from './presets.ts'
