export { expandHexColor, parseCssColor, type Rgba } from './css-colour.ts'
export {
  Color,
  CssColor,
  GradientStop,
  isSolidColor,
  OpacityStop,
  Paint,
  RgbaColor,
  rgbaColor,
} from './paint.ts'
export { Palette, type PaletteSlots, resolvePaletteColor } from './palette.ts'
