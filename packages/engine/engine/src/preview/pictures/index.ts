/** Frames of a composition on output canvases: at the playhead, or as cached stills. */

export { drawPicture } from './draw-picture.ts'
export { drawStill } from './draw-still.ts'
export { forgetPicture, presentQueued, releaseLatestImage } from './outputs.ts'
export { readPictureOutput } from './read-output.ts'
export { emptyStills, trimStills } from './still-cache.ts'
