export { backdropMediaIds, libraryIdPrefix } from './library-entries.ts'
export { LibraryMediaPanel } from './library-media-panel.tsx'
