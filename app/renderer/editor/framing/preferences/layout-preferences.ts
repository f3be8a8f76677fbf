/*
 * Keeps the last regions and boundaries for each layout in memory and lays them over the
 * templates. Choices made in the editor enter through remembering, which stamps them and schedules
 * a save; stored ones enter through merging, which lets the newer stamp win and saves nothing. A
 * saver has to be attached for the pending entries to be sent, and detaching it sends them early.
 */
import type { FramedClip } from '@kavrix/editor-document'

import {
  bandsOf,
  cropToRegion,
  layoutOfClip,
  placementShotOrder,
  placementsOf,
} from '../edits/index.ts'
import { type FramingLayout, LAYOUT_CANVAS, type LayoutShot } from '../layouts/index.ts'
import { type LayoutPreferences, readLayoutPreferences } from './read-layout-preferences.ts'

const SAVE_DELAY_MS = 1000

type Saver = (preferences: LayoutPreferences) => Promise<void>

const rounded = (share: number) => Number(share.toFixed(4))

export function templateSplitsOf({ stacked, shots }: FramingLayout): number[] | undefined {
  return stacked ? shots.slice(1).map(({ box }) => box[1] / LAYOUT_CANVAS.height) : undefined
}

/** The bounds of the bands, when the splits fit the layout and leave each band some height. */
function boundsOf(layout: FramingLayout, splits: readonly number[] | null): number[] | undefined {
  // A stacked layout of n bands needs exactly n − 1 splits; anything else leaves the template's
  // boxes in place.
  if (!layout.stacked || splits?.length !== layout.shots.length - 1) return undefined
  // For two bands, a split of 0.25 gives the bounds 0, 480 and 1920.
  const bounds = [0, ...splits, 1].map((split) => split * LAYOUT_CANVAS.height)
  return bounds.every((bound, index) => index === 0 || bound > bounds[index - 1]!)
    ? bounds
    : undefined
}

/** What a person last chose for each layout: its regions and its boundaries. */
export function createLayoutPreferences(now: () => number = Date.now) {
  let preferences: LayoutPreferences = {}
  let saver: Saver | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function savePending(): void {
    // No timer means that nothing has changed since the last save, so a detach then sends nothing.
    if (timer === undefined) return
    clearTimeout(timer)
    timer = undefined
    saver?.(preferences).catch((error: unknown) =>
      console.error('[native editor] saving the layout preferences failed', error),
    )
  }

  function remember(layout: FramingLayout, splits: readonly number[] | undefined): void {
    const cellRegions = layout.shots.map(({ id, region }) => {
      const [x = 0, y = 0, width = 0, height = 0] = region?.map(rounded) ?? []
      return {
        cellId: id,
        sourceCropRegion: region ? { x, y, width, height } : null,
        cellTransform: null,
      }
    })
    const kept = layout.stacked && splits ? splits.map(rounded) : null
    preferences = { ...preferences, [layout.id]: { cellRegions, splits: kept, savedAt: now() } }
    // Each new choice restarts the delay, so a run of changes ends in one save a second after the
    // last.
    clearTimeout(timer)
    timer = setTimeout(savePending, SAVE_DELAY_MS)
  }

  return {
    remember,
    savePending,
    /** Takes over the stored entries that are newer than those held. */
    merge(stored: unknown): void {
      // An equal stamp keeps the entry held. The fallback of -Infinity lets in even an entry
      // stamped 0 when none is held.
      const newer = Object.entries(readLayoutPreferences(stored)).filter(
        ([id, { savedAt }]) => savedAt > (preferences[id]?.savedAt ?? -Infinity),
      )
      preferences = { ...preferences, ...Object.fromEntries(newer) }
    },
    /** The layout as the person left it. */
    appliedTo(layout: FramingLayout): FramingLayout {
      const entry = preferences[layout.id]
      if (!entry) return layout
      const bounds = boundsOf(layout, entry.splits)
      const shots = layout.shots.map((shot, index): LayoutShot => {
        // Regions are found by shot id, so an entry that lacks some shots still applies to the
        // others.
        const region = entry.cellRegions.find(({ cellId }) => cellId === shot.id)?.sourceCropRegion
        const [left, , width] = shot.box
        return {
          ...shot,
          ...(region && { region: [region.x, region.y, region.width, region.height] }),
          ...(bounds && {
            box: [left, bounds[index]!, width, bounds[index + 1]! - bounds[index]!],
          }),
        }
      })
      return { ...layout, shots }
    },
    rememberClipFraming(clip: FramedClip, display: { height: number }): void {
      const layout = layoutOfClip(clip)
      if (!layout) return
      const order = placementShotOrder(clip)
      const shots = layout.shots.map((shot, index): LayoutShot => {
        // The order lists the shot of each placement, and looking up the index turns that round.
        // If the clip's own box is the lower of two bands, the order is [1, 0] and shot 0 takes
        // the crop of placement 1.
        const { x, y, width, height } = cropToRegion(placementsOf(clip)[order.indexOf(index)]!.crop)
        return { ...shot, region: [x, y, width, height] }
      })
      const tops = bandsOf(clip).map(({ top }) => top / display.height)
      // The first top is the upper edge of the first band, not a boundary between two, so it is
      // dropped.
      remember({ ...layout, shots }, tops.slice(1))
    },
    /** Detaching sends what is still waiting. */
    attachSaver(next: Saver): () => void {
      saver = next
      return () => {
        savePending()
        saver = undefined
      }
    },
  }
}

/** The page's own; it outlasts each editor. */
export const layoutPreferences = createLayoutPreferences()
