import { useDomain, type User } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'

/** Connections live in the user's record alone: this asks for it again and stores it. */
export function useRefreshUser(): () => Promise<User> {
  const { domain } = useDomain()
  const { updateUser } = useUser()
  return async () => {
    const user = await domain.getUserContext().fetchMe()
    updateUser(user)
    return user
  }
}
