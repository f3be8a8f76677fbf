import { useEffect, useRef, useState } from 'react'

/**
 * One object for the life of the component, disposed when that ends. Creating it must start
 * nothing. Strict mode's rehearsal of an unmount is over before the disposal, which then stays out.
 */
export function useDisposable<Owned extends { dispose: () => void }>(create: () => Owned): Owned {
  const [owned] = useState(create)
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
      queueMicrotask(() => {
        if (!isMounted.current) owned.dispose()
      })
    }
  }, [owned])
  return owned
}
