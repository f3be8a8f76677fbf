export { LabelledSetting, PrompterSettingsPanel } from './prompter-settings-panel.tsx'
export { type PrompterSize, TeleprompterOverlay } from './teleprompter-overlay.tsx'
