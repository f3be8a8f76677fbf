/** Lists of videos, pictures and sounds, for every panel that offers media. */

export { AudioPreviewList } from './audio-preview-list.tsx'
export type { AudioEntry } from './audio-tile.tsx'
export { ImageGrid } from './image-grid.tsx'
export { JustifiedRows } from './justified-rows.tsx'
export { type VideoEntry, VideoGrid } from './video-grid.tsx'
export { VideoThumbnailFrame } from './video-thumbnail-frame.tsx'
