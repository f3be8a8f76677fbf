export { RecordOverlayButton } from './record-overlay-button.tsx'
