/** The "Adjust" tool: cutting by sentence, fixing words, B-roll over sentences. */

export { ClipSentencesScreen, VideoSentencesScreen } from './sentences-screens.tsx'
