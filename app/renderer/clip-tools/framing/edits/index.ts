/** Reads a scene's framing from a clip's document, and writes it there. */

export { reframe, reframingLike } from './clip-framing.ts'
export { framingFromDocument, peopleScenesFromDocument } from './read-framing.ts'
export { completeFraming, frameScene, restoreScene, usualFraming } from './write-framing.ts'
