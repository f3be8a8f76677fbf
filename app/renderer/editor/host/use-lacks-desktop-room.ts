import { useIsBelowDesktop, useIsTouchDevice } from '../../design-system/index.ts'

/** The editor needs a wide window and a pointer that can hover. */
export function useLacksDesktopRoom(): boolean {
  const isNarrow = useIsBelowDesktop()
  const isTouchOnly = useIsTouchDevice()
  return isNarrow || isTouchOnly
}
