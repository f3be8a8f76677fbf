import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'

import { writeWhenChanged } from '../write-when-changed.ts'

export type OriginRules = {
  /** The origin that the page has for the browser, and the one that the services know. */
  browserOrigin: string
  applicationOrigin: string
  services: readonly string[]
}

const rulesOf = ({ browserOrigin, applicationOrigin, services }: OriginRules): object[] =>
  services.flatMap((service, index) => {
    const requests = {
      urlFilter: `|${service}/`,
      initiatorDomains: [new URL(browserOrigin).hostname],
    }
    const allowed = 'access-control-allow-origin'
    return [
      {
        id: 2 * index + 1,
        condition: requests,
        action: {
          type: 'modifyHeaders',
          requestHeaders: [{ header: 'origin', operation: 'set', value: applicationOrigin }],
        },
      },
      {
        id: 2 * index + 2,
        condition: {
          ...requests,
          responseHeaders: [{ header: allowed, values: [applicationOrigin] }],
        },
        action: {
          type: 'modifyHeaders',
          responseHeaders: [{ header: allowed, operation: 'set', value: browserOrigin }],
        },
      },
    ]
  })

/**
 * Writes an extension that translates the page's origin for its services. The browser applies such
 * rules by itself; requests held over the debugging pipe would carry every upload through it.
 */
export const writeOriginRules = async (folder: string, rules: OriginRules): Promise<void> => {
  const manifest = {
    manifest_version: 3,
    name: 'Origin of the application',
    version: '1',
    permissions: ['declarativeNetRequest'],
    host_permissions: ['<all_urls>'],
    declarative_net_request: {
      rule_resources: [{ id: 'origin', enabled: true, path: 'rules.json' }],
    },
  }
  await mkdir(folder, { recursive: true })
  await Promise.all([
    writeWhenChanged(join(folder, 'manifest.json'), JSON.stringify(manifest)),
    writeWhenChanged(join(folder, 'rules.json'), JSON.stringify(rulesOf(rules))),
  ])
}
