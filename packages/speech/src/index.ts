export {
  createListener,
  type HearingNotes,
  type Listener,
  type ListenOptions,
  type Speech,
} from './listener.ts'
export { SAMPLE_RATE } from './sound.ts'
export type { SpokenWord } from './spoken-word.ts'
