export { layoutPreferences, templateSplitsOf } from './layout-preferences.ts'
export { useLayoutPreferencesSync } from './use-layout-preferences-sync.ts'
