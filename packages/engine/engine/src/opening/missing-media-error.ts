/**
 * Puts all uses of media that could not be opened into one error, whose message names each asset
 * once, with its users, while the full list stays on the error.
 */
export type MissingMediaUse = { assetId: string; reason: string; itemId: string; use: string }

const describeAsset = (uses: readonly MissingMediaUse[]): string => {
  // Grouping makes no empty groups, so there is a first use, and its reason stands for the whole
  // asset.
  const { assetId, reason } = uses[0]!
  // The set drops a user that appears twice with the same use.
  const users = new Set(uses.map(({ itemId, use }) => `${itemId} ${use}`))
  return `${assetId} (${reason}; used by ${[...users].join(', ')})`
}

export class MissingMediaError extends Error {
  override readonly name = 'MissingMediaError'
  readonly uses: readonly MissingMediaUse[]

  constructor(uses: readonly MissingMediaUse[]) {
    const byAsset = Map.groupBy(uses, ({ assetId }) => assetId)
    super(`Media could not be opened: ${[...byAsset.values()].map(describeAsset).join('; ')}`)
    this.uses = uses
  }
}
