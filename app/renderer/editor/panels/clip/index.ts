/** The panels that change the look, the place and the sound of the selected clip. */

export { audioClipOfSelection, AudioPopoverButton, ClipAudioPanel } from './audio/index.ts'
export { BackgroundPanel, backgroundTarget } from './background/index.ts'
export { FiltersPanel } from './filters/index.ts'
export { CropPanel, PositionPanel } from './placement/index.ts'
export { EditorPanel } from './transform/index.ts'
