/** Pictures of clips, drawn from their documents. */

export { BlobPicture } from './blob-picture.tsx'
export { EditedPoster, PosterOnceInView } from './edited-poster.tsx'
export { LastKnownPicture } from './last-known-picture.tsx'
export { useDocumentPoster, useRestingRevision } from './use-document-poster.ts'
