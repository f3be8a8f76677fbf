import { type RefObject, useEffect, useEffectEvent } from 'react'

const KEEPS_ITS_KEYS = 'input, textarea, select, [role=dialog], [role=alertdialog]'
/** What a modal dialog does to the page behind it. */
const BEHIND_MODAL = '[aria-hidden=true], [inert]'

/** One toggle a press: a press that somebody else has handled is left alone. */
export function useSpaceToPlay(action: () => void, player: RefObject<Element | null>): void {
  const run = useEffectEvent(action)
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      const { code, repeat, metaKey, ctrlKey, altKey, defaultPrevented, target } = event
      if (code !== 'Space' || repeat || metaKey || ctrlKey || altKey || defaultPrevented) return
      const element = target instanceof HTMLElement ? target : null
      if (element?.isContentEditable || element?.closest(KEEPS_ITS_KEYS)) return
      if (player.current?.closest(BEHIND_MODAL)) return
      event.preventDefault()
      run()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [player])
}
