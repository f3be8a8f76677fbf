/*
 * Repairs effect overlays whose owner and tiles no longer point at each other. The first pass
 * compares the links in both directions and collects the owners that fail, which is the set the
 * second pass takes. That pass goes by what the effect itself describes, reuses the media of a
 * matching tile or requests the URL, and records the result in the conversion state. Each rebuilt
 * overlay is also reported, with a code that tells whether the saved tiles covered the same
 * window.
 */
import { overlayKeyOf } from '../../effects/index.ts'
import { customDataValue, listOf, type SavedRecord } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import { hasFlag, layoutLinkOf, type PlacedClip, type SavedSpan } from '../saved-rows.ts'
import { authoredOverlaysOf } from './authored-overlays.ts'
import { coverageOf, strictSpanOf } from './companion-timing.ts'

/** The owners that disagree with their overlay clips about who belongs to whom. */
export function findRebuildOwners({ allClips, clipsById }: ConversionState): Set<PlacedClip> {
  // A set, because one owner can be found through its own list and again through several tiles.
  const owners = new Set<PlacedClip>()
  for (const placed of allClips) {
    const { id, clip } = placed
    // An owner without listed tiles passes, since `every` holds for an empty list.
    if (!tileIdsOf(clip).every((tileId) => ownsTile(placed, clipsById.get(tileId)?.clip))) {
      owners.add(placed)
    }
    // Now the other direction, from tile to owner. It catches tiles that name an owner which does
    // not list them.
    if (!hasFlag(clip, 'isEffectOverlayClip')) continue
    const owner = clipsById.get(customDataValue(clip, 'effectOverlayOwnerClipId'))
    if (!owner || typeof customDataValue(clip, 'effectOverlayUrl') !== 'string') continue
    if (!tileIdsOf(owner.clip).includes(id) || typeof clip.mediaDataId !== 'string')
      owners.add(owner)
  }
  return owners
}

function tileIdsOf(owner: SavedRecord): readonly unknown[] {
  return listOf(customDataValue(owner, 'effectOverlayClipIds'))
}

/** A layout's copy lists the tiles of the clip that it was copied from. */
function ownsTile({ id, clip }: PlacedClip, tile: SavedRecord | undefined): boolean {
  // An id that leads to no clip, or to one that is not flagged as a tile, counts as a broken link.
  if (!tile || !hasFlag(tile, 'isEffectOverlayClip')) return false
  const ownerId = customDataValue(tile, 'effectOverlayOwnerClipId')
  const link = layoutLinkOf(clip)
  return ownerId === id || (link.isMain === false && ownerId === link.groupId)
}

/** Gives such owners the overlays that their effects describe. */
export function rebuildOverlays(state: ConversionState, owners: ReadonlySet<PlacedClip>): void {
  // Grouped by the owner that each tile names, not by the owner's list, because that list may be
  // the broken side. Tiles without a media id are left out, as they have no asset to offer.
  const tilesByOwner = Map.groupBy(
    state.allClips.filter(
      ({ clip }) =>
        hasFlag(clip, 'isEffectOverlayClip') &&
        clip.type === 'video' &&
        typeof clip.mediaDataId === 'string',
    ),
    ({ clip }) => customDataValue(clip, 'effectOverlayOwnerClipId'),
  )
  for (const owner of owners) {
    for (const [url, { window }] of authoredOverlaysOf(owner.clip)) {
      const tiles = (tilesByOwner.get(owner.id) ?? []).filter(
        ({ clip }) => customDataValue(clip, 'effectOverlayUrl') === url,
      )
      // The first matching tile supplies the media for the whole overlay.
      state.effectOverlayMedia.set(
        overlayKeyOf(owner.id, url),
        overlayMediaOf(state, url, tiles[0]),
      )
      for (const { id } of tiles) state.claimedCompanionIds.add(id)
      reportRebuild(
        state,
        owner.id,
        window,
        tiles.map(({ clip }) => strictSpanOf(clip)),
      )
    }
  }
}

function overlayMediaOf(
  { usedMediaIds, assetRequests }: ConversionState,
  url: string,
  tile?: PlacedClip,
): string {
  const id = tile ? String(tile.clip.mediaDataId) : `overlay:${url}`
  if (tile) {
    usedMediaIds.add(id)
  } else if (!assetRequests.some((request) => request.id === id)) {
    // The id depends on the URL alone, so owners with the same overlay share one request.
    assetRequests.push({ id, kind: 'video', source: { type: 'url', url } })
  }
  return id
}

function reportRebuild(
  { fps, report }: ConversionState,
  ownerId: string,
  window: SavedSpan,
  tiles: readonly SavedSpan[],
): void {
  const { isSeamless, reachesEnd } = coverageOf(window, tiles, fps)
  const count = tiles.length
  // Without tiles there is nothing to be equivalent to, so the count must be checked as well.
  const isCovered = count > 0 && isSeamless && reachesEnd
  // For an effect from 0 to 2 s without tiles the text reads "0.000-2.000 s, where main draws the
  // 0 saved tiles instead".
  const extent = isCovered
    ? `the ${count} saved tiles, which cover the same window`
    : `${window.from.toFixed(3)}-${window.to.toFixed(3)} s, where main draws the ${count} saved ${count === 1 ? 'tile' : 'tiles'} instead`
  report({
    code: isCovered ? 'effect-overlay-rebuilt' : 'effect-overlay-ownership-invalid',
    path: `clip:${ownerId}`,
    message: `The effect's overlay tiles name clips that no longer exist (a cloned or split effect); the overlay is rebuilt from the effect over ${extent}`,
    details: { ownerId, tiles: count },
  })
}
