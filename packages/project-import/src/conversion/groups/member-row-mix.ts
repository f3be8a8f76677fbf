/*
 * Carries the mute and gain of a member's saved row over to its sound once it plays through the
 * row of its top-level group. What the member cannot make up for, such as playing inside a muted
 * row, is reported instead.
 */
import { type AudioTrack, walkItems } from '@kavrix/editor-document'

import type { ConversionState } from '../conversion-state.ts'
import type { SavedRow } from '../saved-rows.ts'
import { topLevelEntriesOf } from './gather-groups.ts'

/** A member now sounds through its group's row, so it takes along what its own row did to it. */
export function mixGroupMemberRows(state: ConversionState): void {
  for (const { group, placementLayerIndex } of topLevelEntriesOf(state)) {
    const groupRow = state.rows[placementLayerIndex]!
    for (const { item } of walkItems(group.children)) {
      const memberRow = state.clipsById.get(item.id)?.row
      // Nested members are measured against the row of the outermost group, and those already in
      // that row need no change.
      if (!('audio' in item) || !item.audio || !memberRow || memberRow === groupRow) continue
      mixMember(item.audio, memberRow, groupRow, (message) => {
        const details = { clipId: item.id, groupId: group.id }
        state.report({ code: 'group-member-layer-mix', path: `clip:${item.id}`, message, details })
      })
    }
  }
}

function mixMember(
  sound: AudioTrack,
  memberRow: SavedRow,
  groupRow: SavedRow,
  reportLoss: (message: string) => void,
): void {
  if (memberRow.muted) {
    if (!groupRow.muted) sound.muted = true
    return
  }
  if (groupRow.muted) {
    reportLoss('The member row plays but the group row is muted; native mutes the member')
  }
  if (memberRow.gain === groupRow.gain || sound.muted) return
  if (groupRow.gain === 1) {
    // A member gain of 0.8 from a row of 0.5 becomes 0.4; a missing gain counts as 1.
    sound.gain = (sound.gain ?? 1) * memberRow.gain
  } else {
    reportLoss(
      `The member row gain ${memberRow.gain} differs from the group row gain ${groupRow.gain}; native applies the group row`,
    )
  }
}
