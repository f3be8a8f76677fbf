/*
 * Picks the saved row that serves as main track and the row that owns captions, and stores both on
 * the state. When the chosen row holds nothing but captions, a single row with all the layout
 * owners takes its place.
 */
import { customDataValue, isFilledText, isRecord, ownValue } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import { hasFlag, rowPathOf, type SavedRow } from '../saved-rows.ts'

export function resolveMainRow(state: ConversionState): void {
  const { rows, document, report } = state
  const flagged = rows.find(({ saved }) => hasFlag(saved, 'mainLayer'))
  const declaredId = ownValue(customDataValue(document, 'specialLayers'), 'mainLayerId')
  // A declared id wins even if no row has it, which leaves no main row; the flag counts only
  // without such an id.
  const declared = isFilledText(declaredId) ? rows.find(({ id }) => id === declaredId) : flagged
  state.resolvedMainRow = declared
  state.captionOwnerRow = flagged
  // `every` also holds for a row without clips, so an empty row goes on to be replaced.
  if (!declared?.clips.every(({ clip }) => clip.type === 'CaptionClip')) return

  const [replacement, another] = layoutOwnerRowsOf(state)
  if (!replacement || another) return
  state.resolvedMainRow = replacement
  if (flagged === declared) state.captionOwnerRow = replacement
  report({
    code: 'empty-main-row-replaced',
    path: rowPathOf(declared.index),
    message: `The saved main row is empty and every layout owner sits on row ${replacement.id}; that row is the main track`,
    details: { layerId: declared.id, mainLayerId: replacement.id },
  })
}

/** The rows that own a real layout; the older editor also linked plain clips, each to itself. */
function layoutOwnerRowsOf({ allClips }: ConversionState): Set<SavedRow> {
  const links = allClips.flatMap(({ id, clip, row }) => {
    const link = customDataValue(clip, 'layoutLink')
    return isRecord(link) ? [{ id, row, link }] : []
  })
  const groupsWithCopies = new Set(
    links.filter(({ link }) => link.isMain !== true).map(({ link }) => link.groupId),
  )
  // Leaves out a clip in cell `2_1` of a group named after itself that has no copies.
  const owners = links.filter(
    ({ id, link: { isMain, groupId, cellId } }) =>
      isMain === true && (groupsWithCopies.has(groupId) || cellId !== '2_1' || groupId !== id),
  )
  return new Set(owners.map(({ row }) => row))
}
