/** What the service has heard in the videos of a project. */

export { fetchCaptionWords } from './caption-words.ts'
export { completedSubtitles } from './completed-subtitles.ts'
export { useCaptionedClips } from './use-captioned-clips.ts'
