import type { SpokenWord } from './spoken-words.ts'

export type ActiveCaptionPage = { page: readonly SpokenWord[]; activeWordIndex: number }

export function captionPages(
  words: readonly SpokenWord[],
  { maxWords = 3, maxGapSecs = 0.6 } = {},
): SpokenWord[][] {
  const pages: SpokenWord[][] = []
  for (const word of words) {
    const page = pages.at(-1)
    if (page && page.length < maxWords && word.start - page.at(-1)!.end <= maxGapSecs) {
      page.push(word)
    } else pages.push([word])
  }
  return pages
}

export function captionPageAt(
  pages: readonly (readonly SpokenWord[])[],
  time: number,
): ActiveCaptionPage | null {
  const page = pages.find((words) => words[0]!.start <= time && time <= words.at(-1)!.end)
  if (!page) return null
  return { page, activeWordIndex: page.findLastIndex(({ start }) => start <= time) }
}

export function chunkList<Item>(list: readonly Item[], size: number): Item[][] {
  return Array.from({ length: Math.ceil(list.length / size) }, (_, index) =>
    list.slice(index * size, (index + 1) * size),
  )
}
