export type { AppUpdates } from './app-updates.ts'
export { createInstalledAppUpdates } from './installed-app-updates.ts'
