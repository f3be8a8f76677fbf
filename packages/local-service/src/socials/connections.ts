import type { SocialNetwork } from '@kavrix/service-records'

import type { Accounts, NetworkLink } from '../accounts/accounts.ts'
import { websitePage } from '../accounts/website-page.ts'
import type { StaticLibrary } from '../catalogue/static-library.ts'
import type { UserEvents } from '../events/user-events.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { readForm, type ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import { connectionsPage } from './connections-page.ts'
import { isSocialNetwork, SOCIAL_CONTENT, thumbnailUrlOf } from './social-content.ts'

export type Connections = {
  linkOf: (userId: string, network: SocialNetwork) => NetworkLink | undefined
  /** As when the network withdraws its consent. */
  invalidate: (userId: string, network: SocialNetwork) => void
  routes: UserRoute[]
  /** The website's page on which a person links channels. */
  websiteRoutes: Route[]
}

type Collaborators = { accounts: Accounts; events: UserEvents; library: StaticLibrary }

const PAGE_PATH = '/settings/connections'
const VIDEOS_PER_PAGE = 9
const DAY_MS = 24 * 3_600_000

export function networkIn({ params }: ServiceRequest): SocialNetwork {
  if (isSocialNetwork(params.network)) return params.network
  throw new Refusal(400, 'UnsupportedSocialNetworkException')
}

export function createConnections(
  { accounts, events, library }: Collaborators,
  now: () => number,
): Connections {
  const linksOf = (userId: string): NetworkLink[] => accounts.get(userId)?.links ?? []
  const linkOf: Connections['linkOf'] = (userId, network) =>
    linksOf(userId).find((link) => link.network === network)

  const connectionOf = ({ network, name, displayName, isActive, access }: NetworkLink) => ({
    network,
    name,
    displayName,
    status: isActive ? 'ACTIVE' : 'INVALID',
    canImport: network === 'youtube' || network === 'twitch',
    canPublish: network !== 'twitch' && access !== 'import',
  })

  events.describe('connection.updated', (entityId) => {
    const [userId = '', network] = entityId.split('/')
    if (!isSocialNetwork(network)) return undefined
    const link = linkOf(userId, network)
    return link ? connectionOf(link) : { network, status: 'DISCONNECTED' }
  })

  const replace = (userId: string, network: SocialNetwork, link?: NetworkLink): void => {
    const others = linksOf(userId).filter((entry) => entry.network !== network)
    accounts.change(userId, { links: link ? [...others, link] : others })
    events.publish(userId, 'connection.updated', `${userId}/${network}`)
  }

  const listVideos = (request: UserRequest) => {
    const { userId, query, addresses } = request
    const network = networkIn(request)
    const link = linkOf(userId, network)
    if (!link?.isActive) throw new Refusal(link ? 409 : 404, 'SocialNetworkDisconnectedException')
    // Only Twitch sorts its videos into kinds, and lists clips only to those who ask for them.
    const type = network === 'twitch' ? query.get('type') : null
    const videos = SOCIAL_CONTENT.videos[network].filter(({ kind }) =>
      type ? kind === type : kind !== 'clip',
    )
    const start = Number(query.get('nextPageToken')) || 0
    const end = start + VIDEOS_PER_PAGE
    return json({
      nextPageToken: end < videos.length ? String(end) : null,
      videos: videos.slice(start, end).map((video) => {
        const { id, title, kind, seconds, daysAgo, notImportableReason = null } = video
        const thumbnail = thumbnailUrlOf(video, library, addresses)
        return {
          id,
          title,
          kind,
          thumbnail,
          thumbnailUrl: thumbnail,
          duration: seconds * 1_000,
          durationMs: seconds * 1_000,
          publishedAt: new Date(now() - daysAgo * DAY_MS).toISOString(),
          importable: notImportableReason === null,
          notImportableReason,
          isShort: false,
        }
      }),
    })
  }

  const showPage = ({ query }: ServiceRequest) => {
    const asked = query.get('reconnect')
    return connectionsPage(accounts.all(), isSocialNetwork(asked) ? asked : undefined)
  }

  return {
    linkOf,
    invalidate: (userId, network) => {
      const link = linkOf(userId, network)
      if (link) replace(userId, network, { ...link, isActive: false })
    },
    routes: [
      userRoute('GET', 'socials/connections', ({ userId }) =>
        json(linksOf(userId).map(connectionOf)),
      ),
      userRoute('GET', 'socials/networks/:network/videos', listVideos),
      // The networks can't be asked here whether a code is theirs: channels are linked on the page.
      userRoute('POST', 'socials/networks/oauth/:network/callback', () => {
        throw new Refusal(400, 'InvalidOauthCallbackException')
      }),
      userRoute('DELETE', 'socials/networks/oauth/:network', (request) => {
        replace(request.userId, networkIn(request))
        return NO_CONTENT
      }),
    ],
    websiteRoutes: [
      { method: 'GET', path: PAGE_PATH, answer: showPage },
      {
        method: 'POST',
        path: PAGE_PATH,
        answer: async (request) => {
          const form = await readForm(request)
          const account = accounts.get(form.get('user') ?? '')
          const network = form.get('network')
          if (!account || !isSocialNetwork(network)) {
            throw new Refusal(400, 'InvalidRequestException')
          }
          const displayName = form.get('account')?.trim() || account.username
          const name = displayName.toLowerCase().replace(/[^\p{L}\p{N}_]+/gu, '')
          replace(account.userId, network, {
            network,
            name,
            displayName,
            isActive: true,
            access: (['import', 'business'] as const).find((word) => word === form.get('access')),
          })
          return websitePage('<h1>Connected</h1><p>You can go back to Kavrix.</p>')
        },
      },
    ],
  }
}
