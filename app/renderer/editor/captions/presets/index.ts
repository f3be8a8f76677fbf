/** The catalogue's caption styles. Needs no open editor, but loads the importer. */

export { captionStyleFromPreset } from './caption-style-from-preset.ts'
export { usePublicCaptionStyles } from './use-public-caption-styles.ts'
