/** The controls of panels and toolbars. Those that edit show a draft first and apply once. */

export { ColourSwatchButton, pickerColourOf } from './colour-swatch-button.tsx'
export { DashedTabs, DashedTabsContent, useDashedTabs } from './dashed-tabs.tsx'
export { FontPicker } from './font-picker.tsx'
export { type EditingProps, type EditMaker, useLiveEdit } from './live-edit.ts'
export { NumberField } from './number-field.tsx'
export { NumberStepper } from './number-stepper.tsx'
export { SliderField, SliderInputField } from './slider-fields.tsx'
export { textBoxSettings } from './text-box-settings.ts'
export { ColourToggleRow, GradientToggleRow } from './toggle-rows.tsx'
export {
  SettingsPopoverButton,
  ToolbarButton,
  ToolbarDivider,
  ToolbarLabel,
  ToolbarToggleButton,
} from './toolbar-parts.tsx'
