/** A clip as a list of kept ranges of one long video, and the B-roll that follows them. */

export * from './b-roll-clips.ts'
export * from './broll-edits.ts'
export * from './clip-framing.ts'
export * from './main-video.ts'
export { frameTakenIn } from './new-moments.ts'
export * from './rebuild-with-words.ts'
export * from './transcript-edits.ts'
export { rebuildWithHook, withFilmInOrder } from './rebuild.ts'
export { type FilmOrder, isInOrder } from './main-clips.ts'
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
