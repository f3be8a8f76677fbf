export { SettingsBar } from './settings-bar.tsx'
