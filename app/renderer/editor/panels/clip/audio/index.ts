export { AudioPopoverButton, ClipAudioPanel } from './clip-audio-panel.tsx'
export { audioClipOfSelection } from './audio-settings-form.tsx'
