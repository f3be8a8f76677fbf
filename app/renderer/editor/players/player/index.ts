/** A saved document, played outside the editor. */

export { DocumentPlayerControls } from './document-player-controls.tsx'
export { DocumentPlayerView } from './document-player-view.tsx'
export {
  isLoadedStatus,
  isPlayingStatus,
  type PlayerControls,
  type PlayerStatus,
  reportPlayerFailure,
  useDocumentPlayerTime,
  usePlayerControls,
} from './player-controls.ts'
export { type DocumentPlayerState, useDocumentPlayer } from './use-document-player.ts'
