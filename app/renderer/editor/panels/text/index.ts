export { TextAnimationPicker } from './animation/text-animation-picker.tsx'
export { AdvancedTextSettings } from './settings/advanced-text-settings.tsx'
export { TextSidebar } from './sidebar/text-sidebar.tsx'
