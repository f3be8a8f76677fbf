export { CaptionsPanel } from './captions-panel.tsx'
export { CaptionAdvancedSettings } from './settings/caption-advanced-settings.tsx'
