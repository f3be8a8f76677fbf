import { useEffect, useState } from 'react'

import type { ChangeDetails } from '../overlay/outside-interaction.ts'

let openedCount = 0
const openPlaces = new Set<number>()
let lastEscape: { event: Event; place: number } | undefined

/**
 * Tells whether a change is an Escape that is meant for a dialog above this one. Dialogs that are
 * not nested all hear it once the focus is lost, as it is when a pressed button is disabled.
 */
export function useEscapeTurn(isOpen: boolean): (details: ChangeDetails) => boolean {
  // Given out while rendering, where a dialog comes before those that it holds.
  const [place, setPlace] = useState(0)
  if (isOpen !== place > 0) setPlace(isOpen ? ++openedCount : 0)
  useEffect(() => {
    if (place === 0) return
    openPlaces.add(place)
    return () => void openPlaces.delete(place)
  }, [place])

  return ({ reason, event, cancel }) => {
    if (reason !== 'escape-key') return false
    // The upper dialog may be closed by the time the lower one hears of the same key.
    if (lastEscape?.event !== event) lastEscape = { event, place: Math.max(...openPlaces) }
    const isForAnother = place < lastEscape.place
    if (isForAnother) cancel()
    return isForAnother
  }
}
