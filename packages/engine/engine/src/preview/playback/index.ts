/** The clock of a preview: which time is shown, when playing holds, and the sound in step. */

export {
  createPlayback,
  disposePlayback,
  playbackAudioOutput,
  preparePlaybackAudio,
  stopPlayback,
} from './playback-life.ts'
export { updatePlayback } from './update-playback.ts'
