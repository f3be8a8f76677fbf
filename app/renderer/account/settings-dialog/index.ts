export { SettingsDialogProvider, useOpenSettings } from './settings-dialog-provider.tsx'
