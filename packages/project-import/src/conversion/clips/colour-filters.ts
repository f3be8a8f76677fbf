/*
 * Goes over the converted clips, finds the saved filters of each by clip id and writes the outcome
 * onto the item in place. The prefix of a filter's id decides between colour adjustments and a
 * look-up table. An item takes at most one of each, and the saved order counts, as adjustments are
 * refused once a table is set. Tables also add an asset to the shared state.
 */
import {
  type Clip,
  type ColorAdjustments,
  type FramedClip,
  type Layer,
  walkItems,
} from '@kavrix/editor-document'
import { LUT_FILES, staticAssetUrl } from '@kavrix/engine/catalogue'

import { errorMessageOf, type ImportIssueCode } from '../../issues/index.ts'
import {
  expectSavedNumber,
  expectSavedRecord,
  isFilledText,
  listOf,
  numberOr,
  ownValue,
  type SavedRecord,
} from '../../saved-values.ts'
import { type ConversionState, libraryEntriesOf } from '../conversion-state.ts'

const ADJUSTMENTS_PREFIX = 'color-adjust:v1:'

type Filter = {
  saved: SavedRecord
  filterId: string
  note: (code: ImportIssueCode, message: string, details?: SavedRecord) => void
}

/** Gives the converted items the look-up tables and colour adjustments of their saved filters. */
export function convertColourFilters(state: ConversionState, layers: readonly Layer[]): void {
  for (const { item } of walkItems(layers.flatMap((layer) => layer.clips))) {
    if (item.kind === 'group' || item.kind === 'effect') continue
    const clipId = item.id
    for (const [index, entry] of listOf(state.clipsById.get(clipId)?.clip.filters).entries()) {
      const path = `clip:${clipId}.filters[${index}]`
      try {
        const saved = expectSavedRecord(entry, 'LUT filter')
        // A missing id becomes the text "undefined" here, so it goes on to the table lookup
        // instead of throwing.
        const filterId = String(saved.filterId)
        const note: Filter['note'] = (code, message, details) =>
          state.report({ code, path, message, details: { clipId, filterId, ...details } })
        if (filterId.startsWith(ADJUSTMENTS_PREFIX))
          applyAdjustments(item, { saved, filterId, note })
        else applyLut(state, item, { saved, filterId, note })
      } catch (error) {
        // Catching inside the loop lets the clip's later filters still be tried. The details hold
        // no filter id, as the failure may have come before it was read.
        const message = `${errorMessageOf(error)}; LUT omitted`
        state.report({ code: 'invalid-lut-filter', path, message, details: { clipId } })
      }
    }
  }
}

function isFramed(item: Clip): item is FramedClip {
  return item.kind === 'video' || item.kind === 'image' || item.kind === 'gif'
}

function applyAdjustments(item: Clip, { saved, filterId, note }: Filter): void {
  const refuse = (reason: string, text: string) =>
    note('color-adjustment-unrepresentable', `${text}; colour adjustments omitted`, { reason })
  if (!isFramed(item))
    return refuse('clip-kind', `Colour adjustments on a ${item.kind} clip have no home`)
  if (item.colorAdjustments)
    return refuse('multiple', 'Multiple colour-adjustment filters on one clip')
  // A table that is already set stood earlier in the saved list, and the item has no field for the
  // order of the two.
  if (item.lut) return refuse('above-look', 'Colour adjustments stacked above the look filter')
  const intensity = expectSavedNumber(saved.intensity ?? 1, 'colour adjustment intensity')
  if (intensity !== 1) return refuse('intensity', `Colour adjustments at intensity ${intensity}`)
  item.colorAdjustments = adjustmentsOf(filterId.slice(ADJUSTMENTS_PREFIX.length))
}

/** Reads a text such as "e=0.2;s=-0.1". */
function adjustmentsOf(text: string): ColorAdjustments {
  const pairs = text.split(';').map((pair) => pair.split('='))
  // When a key is repeated the last value wins, and a key without a value parses to NaN.
  const values = new Map(pairs.map(([key, value = '']) => [key, Number.parseFloat(value)]))
  const read = (key: string, least: number, most: number, steps: number, absent = 0) => {
    const value = Math.min(most, Math.max(least, numberOr(values.get(key), absent)))
    // For example s=-0.123 becomes -12.3, rounds to -12 and ends as -0.12. The closing fallback
    // turns -0 into plain 0.
    return Math.round(value * steps) / steps || 0
  }
  return {
    exposure: read('e', -1, 1, 100),
    temperature: read('t', -1, 1, 100),
    tint: read('n', -1, 1, 100),
    contrast: read('c', -1, 1, 100),
    saturation: read('s', -1, 1, 100),
    blackPoint: read('b', 0, 0.2, 1000),
    whitePoint: read('w', 0.8, 1, 1000, 1),
  }
}

function applyLut(state: ConversionState, item: Clip, { saved, filterId, note }: Filter): void {
  // An id such as "__proto__" has to count as unknown, not find something inherited.
  const name = ownValue(LUT_FILES, filterId)
  if (typeof name !== 'string') return note('unknown-lut-filter', `Unknown LUT filter ${filterId}`)
  if (!isFramed(item)) {
    return note('invalid-lut-filter', `A LUT on a ${item.kind} clip has no home; LUT omitted`)
  }
  if (item.lut) return note('multiple-lut-filters', 'Multiple LUT filters on one clip')

  const id = `lut:${filterId}`
  // The intensity is read before the assignment, so a bad one throws with neither table nor asset
  // left behind.
  item.lut = { assetId: id, intensity: expectSavedNumber(saved.intensity ?? 1, 'LUT intensity') }
  // Clips that share a table share one asset, made by the first of them.
  if (state.additionalAssets.has(id)) return
  // An address saved in the project's own library goes before the bundled file.
  const savedUrl = libraryEntriesOf(state, 'filters').find((entry) => entry.id === filterId)?.lutUrl
  const url = isFilledText(savedUrl) ? savedUrl : staticAssetUrl(`luts/${name}`)
  state.additionalAssets.set(id, { id, kind: 'image', source: { type: 'url', url }, name })
}
