export { convertCaptionAnimations } from './caption-animations.ts'
export { convertCaptions } from './convert-captions.ts'
export { loadCaptionSubtitles } from './load-subtitles.ts'
export { readSubtitleWords } from './subtitle-words.ts'
