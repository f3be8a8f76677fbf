export {
  fittedHeadline,
  HEADLINE_REFS,
  headlineHeightOf,
  headlineScaleOf,
  lettersPerLineOf,
  withEvenLines,
  withWholeLines,
} from './headline-letters.ts'
export { hostedFallbackOf, hostedFontFallbacks } from './hosted-fonts.ts'
export { mergeEqualRuns } from './merge-runs.ts'
export { LookGlow, LookShadow, RunBackground, TextBackground } from './text-background.ts'
export {
  SpacingReveal,
  TextDefinition,
  TextRun,
  trackedStyleGroup,
  validateTextRuns,
} from './text-definition.ts'
export { textBoxLook, TextRunStyle, TextStyle } from './text-style.ts'
