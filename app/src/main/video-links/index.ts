export { startVideoLinkDownloads } from './start-video-link-downloads.ts'
export { isTwitchRecordingUrl } from './twitch-url.ts'
export type { VideoLinkDownloads } from './video-link-downloads.ts'
export { isYoutubeUrl } from './youtube-url.ts'
