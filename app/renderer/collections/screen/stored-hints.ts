import type { ResultOrientation } from '../../features/collection-results/index.ts'

export function storedCollectionOrientation(collectionId: string): ResultOrientation | null {
  try {
    const pairs = JSON.parse(
      localStorage.getItem('kavrix:collection-orientation') ?? '[]',
    ) as unknown[]
    for (const pair of pairs) {
      const [id, orientation]: unknown[] = Array.isArray(pair) ? pair : []
      const isOrientation = orientation === 'vertical' || orientation === 'horizontal'
      if (id === collectionId && isOrientation) return orientation
    }
    return null
  } catch {
    return null
  }
}

/** The words with which the collection was asked for. */
export function storedCollectionPrompt(collectionId: string): string | null {
  try {
    return localStorage.getItem(`kavrix:highlights-search-prompt:${collectionId}`)
  } catch {
    return null
  }
}
