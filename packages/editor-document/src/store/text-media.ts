import { allLayers, type Composition } from '../items/index.ts'

/**
 * Whether a text or caption background is filled with an asset. `seen` holds what was searched
 * before: the documents of a history share most of their items.
 */
export function texturesText(project: Composition, assetId: string, seen: Set<object>): boolean {
  const { transcripts: _words, ...captionSettings } = project.captions ?? { transcripts: {} }
  return (
    namesTexture(captionSettings, assetId, seen) ||
    allLayers(project).some(({ clips }) => namesTexture(clips, assetId, seen))
  )
}

function namesTexture(value: unknown, assetId: string, seen: Set<object>): boolean {
  if (typeof value !== 'object' || value === null || seen.has(value)) return false
  seen.add(value)
  if ('texture' in value) {
    const { texture } = value as { texture?: { assetId?: string } }
    if (texture?.assetId === assetId) return true
  }
  return Object.values(value).some((part) => namesTexture(part, assetId, seen))
}
