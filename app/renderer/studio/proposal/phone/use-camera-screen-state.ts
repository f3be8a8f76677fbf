/*
 * Gathers the view state of the phone camera screen: the one open sheet, the prompter's look and
 * the card for a missing script. Toolbar actions go through one table, which changes this state or
 * passes the press on to the session, the chat or the tools.
 */
import { useState } from 'react'

import type { ProposalStudioViewProps } from '../studio-props.ts'
import type { CameraAction } from './camera-side-toolbar.tsx'
import { FIRST_PROMPTER_LOOK } from './prompter-look.ts'

type Sheet = 'timer' | 'settings' | 'editor' | 'remove' | 'leave'

export type CameraScreenState = ReturnType<typeof useCameraScreenState>

export function useCameraScreenState({ session, chat, onToolChange }: ProposalStudioViewProps) {
  const [sheet, setSheet] = useState<Sheet>()
  const [look, setLook] = useState(FIRST_PROMPTER_LOOK)
  const [isEmptyCardShown, setEmptyCardShown] = useState(false)

  function togglePrompter(): void {
    // The setter asks for hidden, so passing whether the prompter is shown now flips it.
    if (session.hasScript) session.setIsPrompterHidden(session.hasPrompter)
    else setEmptyCardShown(!isEmptyCardShown)
  }

  const actions: Record<CameraAction, () => unknown> = {
    flip: session.camera.flip,
    timer: () => setSheet('timer'),
    prompter: togglePrompter,
    chat: () => chat?.onOpenMobile(),
    checks: () => onToolChange('checks'),
    screen: () => onToolChange('screen'),
  }

  return {
    sheet,
    setSheet,
    openingOf: (name: Sheet) => ({
      open: sheet === name,
      // Closes only the sheet that asks: with 'editor' open, a late close from 'settings' changes
      // nothing.
      onOpenChange: (isOpen: boolean) =>
        setSheet((open) => (!isOpen && open === name ? undefined : open)),
    }),
    look,
    setLook,
    isCardShown: session.hasScript ? session.hasPrompter : isEmptyCardShown,
    togglePrompter,
    act: (action: CameraAction) => void actions[action](),
  }
}
