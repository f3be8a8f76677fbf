export { ClipThumbnail, thumbnailTicksOf } from './clip-thumbnail.tsx'
export { ImageClipFilmstrip, VideoClipFilmstrip } from './filmstrips.tsx'
export { snapStepForZoom } from './slots.ts'
