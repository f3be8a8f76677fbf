/** A clip as a list of kept ranges of one long video, and the B-roll that follows them. */

export * from './broll-edits.ts'
export * from './main-video.ts'
export { rebuildWithHook } from './rebuild.ts'
export { endRowsWithFilm } from './film-end.ts'
export { withOwnEnds } from './item-ends.ts'
export { withClips } from './scenes.ts'
export {
  cutMaterialOf,
  frameTicksOf,
  mapRows,
  snapToFrame,
  withCutMaterial,
  withTimeline,
} from './rows.ts'
