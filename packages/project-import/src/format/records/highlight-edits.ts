import { dictionary, number, numbers, object, oneOf, text } from '../shape.ts'

const framing = object({
  layoutId: text,
  editedRegions: dictionary(numbers('x', 'y', 'width', 'height')),
})

/** The edits of a highlight, which the older editor saved where it also saved projects. */
export const HighlightEditsShape = object({
  version: oneOf(1),
  framings: dictionary(dictionary(framing)),
  captionStyles: dictionary(number),
  hiddenCaptions: dictionary(oneOf(true)),
  captionTransforms: dictionary(numbers('x', 'y', 'scale')),
  captionTexts: dictionary(text),
  layoutPreferences: dictionary(text),
})
