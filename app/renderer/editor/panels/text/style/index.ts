export {
  linearGradient,
  selectedTextItem,
  setGradientStop,
  setTextStyleEdit,
  textBackgroundsWithBox,
  textFill,
  textFontFamily,
  type TextStyleValues,
  textStyleValue,
  themeColour,
  transparentColour,
} from './text-style.ts'
