import type { SavedStyle } from '../../../foundation/api/index.ts'
import { useRunQuery } from '../../run-state/index.ts'
import type { PriorProject } from './prior-project.ts'

/** The brand of an edit that somebody wants another one to be like: it goes before the saved one. */
export function useModelBrand(model: PriorProject | undefined) {
  const { data: run, isPending, isPlaceholderData } = useRunQuery(model?.originRunId)
  const { summary = null, colors = [], logo } = run?.brief.style ?? {}
  const hasBrandAssets = Boolean(logo)
  const brand: SavedStyle | null =
    hasBrandAssets || colors.length > 0
      ? { summary, colors, logo: logo ?? undefined, hasBrandAssets }
      : null
  return { brand, isResolving: model !== undefined && (isPending || isPlaceholderData) }
}
