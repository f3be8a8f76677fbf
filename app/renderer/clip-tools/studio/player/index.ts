/** The frame and the controls of every player. The one that needs the engine is in `../canvas`. */

export type { Sound } from './playback.ts'
export { PlayerControls } from './player-controls.tsx'
export * from './studio-player.tsx'
