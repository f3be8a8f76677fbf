import { useEffect, useEffectEvent } from 'react'

import { isRestarting } from '../foundation/locale/index.ts'

/**
 * While the flag is set, leaving or reloading the page has to be confirmed; but not a start in
 * another language, where the page hands everything over to the one that follows.
 */
export function useBeforeUnloadGuard(isGuarding: boolean, handOver = () => false): void {
  const isHandedOver = useEffectEvent(handOver)
  useEffect(() => {
    if (!isGuarding) return
    const askFirst = (event: BeforeUnloadEvent) => {
      if (!isRestarting() || !isHandedOver()) event.preventDefault()
    }
    window.addEventListener('beforeunload', askFirst)
    return () => window.removeEventListener('beforeunload', askFirst)
  }, [isGuarding])
}
