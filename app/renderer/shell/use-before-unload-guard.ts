import { useEffect } from 'react'

/** While the flag is set, leaving or reloading the page has to be confirmed. */
export function useBeforeUnloadGuard(isGuarding: boolean): void {
  useEffect(() => {
    if (!isGuarding) return
    const askFirst = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', askFirst)
    return () => window.removeEventListener('beforeunload', askFirst)
  }, [isGuarding])
}
