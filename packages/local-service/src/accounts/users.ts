import { preferencesSchema } from '@kavrix/service-records'

import type { UserEvents } from '../events/user-events.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { Account, Accounts, NetworkLink } from './accounts.ts'

type Collaborators = {
  accounts: Accounts
  store: RecordStore
  storage: Storage
  events: UserEvents
}

export const createUserRoutes = ({
  accounts,
  store,
  storage,
  events,
}: Collaborators): UserRoute[] => [
  userRoute('GET', 'users/me', ({ userId }) => json(userViewOf(accounts.get(userId)!))),
  userRoute('PATCH', 'users/me/preferences', async (request) => {
    const { data: changes } = preferencesSchema.safeParse(await readFields(request))
    if (!changes) throw new Refusal(400, 'InvalidRequestException')
    const { preferences } = accounts.get(request.userId)!
    accounts.change(request.userId, { preferences: { ...preferences, ...changes } })
    return NO_CONTENT
  }),
  userRoute('DELETE', 'users/me', async ({ userId }) => {
    events.endStreams(userId)
    store.removeRowsOf(userId)
    await storage.removeFolder(userId)
    return NO_CONTENT
  }),
]

const userViewOf = ({ userId, email, username, preferences, createdAt, links }: Account) => ({
  userId,
  email,
  username,
  profilePicture: '',
  preferences,
  createdAt,
  socialNetworks: links.map(socialNetworkOf),
})

const socialNetworkOf = ({ network, name, displayName, isActive, access }: NetworkLink) => ({
  id: network,
  name,
  displayName,
  profilePictureUrl: null,
  status: isActive ? 'ACTIVE' : 'INVALID',
  canPublish: network !== 'twitch' && access !== 'import',
})
