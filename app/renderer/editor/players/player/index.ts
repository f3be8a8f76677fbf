/** A saved document, played outside the editor. */

export { DocumentPlayerView } from './document-player-view.tsx'
export { MissingMediaNotice } from './missing-media-notice.tsx'
export {
  isLoadedStatus,
  isPlayingStatus,
  type PlayerControls,
  reportPlayerFailure,
  useDocumentPlayerTime,
  usePlayerControls,
} from './player-controls.ts'
export { useDocumentPlayer } from './use-document-player.ts'
