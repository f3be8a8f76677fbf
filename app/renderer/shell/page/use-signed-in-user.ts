import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

import type { User } from '../../foundation/api/index.ts'
import { USER_QUERY_KEY, useSession, useUser } from '../../foundation/session/index.ts'

const FIRST_RETRY_MS = 1000
const LONGEST_RETRY_MS = 30_000

/**
 * The signed-in person once the service has told who it is. A computer that has just woken up has
 * no network yet, so a failed question is asked again, later each time and at once when online.
 */
export function useSignedInUser(): User | null {
  const { isAuthenticated } = useSession()
  const { user, isLoading } = useUser()
  const cache = useQueryClient()
  const [failures, setFailures] = useState(0)
  const isMissing = isAuthenticated && !user && !isLoading

  useEffect(() => {
    if (!isMissing) return
    const ask = () => {
      setFailures((count) => count + 1)
      void cache.refetchQueries({ queryKey: USER_QUERY_KEY })
    }
    const timer = setTimeout(ask, Math.min(FIRST_RETRY_MS * 2 ** failures, LONGEST_RETRY_MS))
    window.addEventListener('online', ask)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('online', ask)
    }
  }, [isMissing, failures, cache])

  return isAuthenticated ? user : null
}
