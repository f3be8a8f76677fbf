export { openDesktopWindow, type OpenWindow } from './desktop-window.ts'
export { HIDDEN_POSITION } from './window-frame.ts'
