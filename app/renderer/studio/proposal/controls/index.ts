export { ElapsedTime, formatElapsed, LimitBar } from './clock.tsx'
export { RecordButton } from './record-button.tsx'
export { RecordControls } from './record-controls.tsx'
export { ShortcutsButton } from './shortcuts-button.tsx'
