/** The opening hook inside a clip's document, and the rebuilds that keep it. */

export { type HookTeaser, hookTeaserId, readCollectionHook } from './collection-hook.ts'
export { applyHookLayers, withoutHookText } from './hook-layers.ts'
export * from './rebuild-with-words.ts'
export * from './transcript-edits.ts'
