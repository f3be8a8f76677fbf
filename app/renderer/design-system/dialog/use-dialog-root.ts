import { useRef } from 'react'

import {
  type ChangeDetails,
  isKeptOpen,
  LAYERS_ABOVE_DIALOGS,
  type OutsideInteractionHandler,
} from '../overlay/outside-interaction.ts'
import { useEscapeTurn } from './escape-turn.ts'
import { type DialogOpenState, useDialogOpenState } from './use-history-backed-dialog.ts'

/** For the headless root of a dialog or a drawer: what closes the one also closes the other. */
export function useDialogRoot(state: DialogOpenState) {
  const [open, changeOpen] = useDialogOpenState(state)
  const isEscapeForAnother = useEscapeTurn(open)
  const outsideInteraction = useRef<OutsideInteractionHandler>(undefined)

  function onOpenChange(next: boolean, details: ChangeDetails): void {
    if (isEscapeForAnother(details)) return
    const layers = { layersAbove: LAYERS_ABOVE_DIALOGS }
    if (!isKeptOpen(details, outsideInteraction.current, layers)) changeOpen(next)
  }

  return { outsideInteraction, root: { open, onOpenChange } }
}
