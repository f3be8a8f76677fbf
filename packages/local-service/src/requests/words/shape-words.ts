import type { Aspect } from '@kavrix/service-records'

const WORDS: Record<Aspect, string[]> = {
  '16:9': ['16:9', 'horizontal', 'landscape', 'widescreen', 'wide'],
  '1:1': ['1:1', 'square'],
  '9:16': ['9:16', 'vertical', 'portrait', 'upright', 'tall'],
}

export const SHAPE_WORDS = Object.values(WORDS).flat()

/** Any word for a shape, within a pattern */
export const SHAPE = `(?:${SHAPE_WORDS.join('|')})`

/** "Uprights", "wider", "vertically" */
export const SHAPES_SAID = Object.entries(WORDS).map(([aspect, words]): [Aspect, RegExp] => [
  aspect as Aspect,
  new RegExp(String.raw`\b(?:${words.join('|')})(?:s|r|ly)?\b`, 'i'),
])
