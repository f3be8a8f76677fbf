/** A word, a number or a sign, where it stands in the text. */
export type Token = { text: string; start: number; end: number }

/** `training/marked_lines.py` parts texts in the same way. */
const TOKEN = /\p{L}+(?:['’]\p{L}+)*|\p{Nd}+(?:[.,:]\p{Nd}+)*|[^\s\p{L}\p{N}_]/gu

export const tokensIn = (text: string): Token[] =>
  [...text.matchAll(TOKEN)].map(({ 0: found, index }) => ({
    text: found,
    start: index,
    end: index + found.length,
  }))
