export { AudioPanel } from './audio-panel.tsx'
