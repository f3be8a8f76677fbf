export { type HeldWindow, holdNextWindow, type Place } from './held-window.ts'
export { type Display, ensureDisplay, startVirtualDisplay } from './virtual-display.ts'
