import { SOCIAL_NETWORKS, type SocialNetwork } from '@kavrix/service-records'

import type { Account, NetworkLink } from '../accounts/accounts.ts'
import { escapedHtml, websitePage } from '../accounts/website-page.ts'
import type { Answer } from '../server/answer.ts'

const NAMES: Record<SocialNetwork, string> = {
  youtube: 'YouTube',
  twitch: 'Twitch',
  tiktok: 'TikTok',
  instagram: 'Instagram',
}

/** The network that the application asked for comes first. */
export function connectionsPage(accounts: Account[], leading?: SocialNetwork): Answer {
  const networks = new Set([...(leading ? [leading] : []), ...SOCIAL_NETWORKS])
  const sections = accounts.map(
    (account) =>
      `<h1>${escapedHtml(account.username)}</h1>
      ${[...networks].map((network) => formOf(account, network)).join('')}`,
  )
  return websitePage(sections.join(''))
}

function formOf({ userId, username, links }: Account, network: SocialNetwork): string {
  const name = NAMES[network]
  const link = links?.find((each) => each.network === network)
  const account = escapedHtml(link?.displayName ?? username)
  const button = (access: NetworkLink['access'] | '', label: string): string =>
    `<button name="access" value="${access}">${label}</button>`
  return `<form method="post">
    <input type="hidden" name="user" value="${userId}">
    <input type="hidden" name="network" value="${network}">
    <label>${name} account <input name="account" value="${account}" required></label>
    ${button('', link ? `Connect ${name} again` : `Connect ${name}`)}
    ${network === 'instagram' ? button('business', `Connect ${name} as a business`) : ''}
    ${network === 'twitch' ? '' : button('import', `Connect ${name} without publishing`)}
  </form>`
}
