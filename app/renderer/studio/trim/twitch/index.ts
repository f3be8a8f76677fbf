export { isTwitchUrl } from './twitch-links.ts'
export { useTrimPreviewPlayer } from './use-trim-preview-player.ts'
