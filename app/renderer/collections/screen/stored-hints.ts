import type { ResultOrientation } from '../../features/collection-results/index.ts'
import { storedJson, storedText } from '../../foundation/stored-values/index.ts'

const storedOrientations = storedJson('kavrix:collection-orientation')

export function storedCollectionOrientation(collectionId: string): ResultOrientation | null {
  const pairs = storedOrientations.read()
  for (const pair of Array.isArray(pairs) ? pairs : []) {
    const [id, orientation]: unknown[] = Array.isArray(pair) ? pair : []
    const isOrientation = orientation === 'vertical' || orientation === 'horizontal'
    if (id === collectionId && isOrientation) return orientation
  }
  return null
}

/** The words with which the collection was asked for. */
export function storedCollectionPrompt(collectionId: string): string | null {
  return storedText(`kavrix:highlights-search-prompt:${collectionId}`).read() ?? null
}
