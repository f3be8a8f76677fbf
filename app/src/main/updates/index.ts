export type { AppUpdates } from './app-updates.ts'
export { createInstalledAppUpdates, type InstalledAppUpdates } from './installed-app-updates.ts'
