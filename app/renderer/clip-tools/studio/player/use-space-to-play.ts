import { useEffect, useEffectEvent } from 'react'

const KEEPS_ITS_KEYS = 'input, textarea, select, [role=dialog], [role=alertdialog]'
const OPEN_DIALOG = ':is([role=dialog], [role=alertdialog])[data-open]:not([data-popover])'

/** One toggle a press: a press that somebody else has handled is left alone. */
export function useSpaceToPlay(action: () => void): void {
  const run = useEffectEvent(action)
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      const { code, repeat, metaKey, ctrlKey, altKey, defaultPrevented, target } = event
      if (code !== 'Space' || repeat || metaKey || ctrlKey || altKey || defaultPrevented) return
      const element = target instanceof HTMLElement ? target : null
      if (element?.isContentEditable || element?.closest(KEEPS_ITS_KEYS)) return
      if (document.querySelector(OPEN_DIALOG)) return
      event.preventDefault()
      run()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
}
