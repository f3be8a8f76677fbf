/** What the styling of texts and of captions have in common. */

export { BoxSliders, ShadowSliders, SpacingSlider } from './effect-sliders.tsx'
export { FontControls } from './font-controls.tsx'
export { ALIGNMENT_ICONS, SettingsSection, ToolbarIconButton } from './settings-sections.tsx'
export {
  type BoxFields,
  DEFAULT_SHADOW,
  DEFAULT_STROKE,
  firstFamilyOf,
  isBold,
  withBox,
} from './style-values.ts'
export { type ToolbarSwatch, ToolbarSwatches } from './toolbar-swatches.tsx'
