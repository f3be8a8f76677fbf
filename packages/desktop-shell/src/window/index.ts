export { openDesktopWindow, type OpenWindow } from './desktop-window.ts'
