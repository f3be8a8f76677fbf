export { SettingsModal } from './settings-modal.tsx'
export {
  SettingsAccountPage,
  SettingsConnectionsPage,
  SettingsHelpPage,
  SettingsIndexPage,
} from './settings-routes.tsx'
