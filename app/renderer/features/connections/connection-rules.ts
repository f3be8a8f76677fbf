/*
 * Turns a stored connection's status and canPublish flag into the answers the connection screens
 * need: whether it works, whether it can publish, and which problem to show. The predicates build
 * on one another, and a missing connection counts as inactive throughout.
 */
import type { SocialConnection, SocialNetwork } from '../../foundation/api/index.ts'

export const SOCIAL_NETWORK_NAMES: Record<SocialNetwork, string> = {
  youtube: 'YouTube',
  twitch: 'Twitch',
  tiktok: 'TikTok',
  instagram: 'Instagram',
}

export const CONNECTIONS_SETTINGS_PATH = '/settings/connections'
export const RECONNECT_PARAM = 'reconnect'

export type ConnectionIssue = 'reconnect' | 'publish_not_allowed' | 'import_only'

type Connection = Pick<SocialConnection, 'status' | 'canPublish'> | null | undefined

export const isConnectionActive = (connection: Connection): boolean =>
  connection?.status === 'ACTIVE'

const needsReconnect = (connection: Connection): boolean => connection?.status === 'INVALID'

/**
 * Compares with false exactly, so an active connection whose canPublish is absent counts as able
 * to publish.
 */
export const isImportOnly = (connection: Connection): boolean =>
  isConnectionActive(connection) && connection?.canPublish === false

export const canPublishTo = (connection: Connection): boolean =>
  isConnectionActive(connection) && !isImportOnly(connection)

/**
 * Ranks a connection: 2 can publish, 1 can import only, 0 is missing or not active.
 */
function connectionLevelOf(connection: Connection): number {
  if (canPublishTo(connection)) return 2
  return isImportOnly(connection) ? 1 : 0
}

/**
 * Going from INVALID to an active import-only connection is a gain, 0 to 1. Renewing one that
 * could already publish is not, 2 to 2.
 */
export const gainsConnectionLevel = (before: Connection, after: Connection): boolean =>
  connectionLevelOf(after) > connectionLevelOf(before)

/**
 * Null covers both a connection without a problem and one that does not exist.
 */
export function connectionIssue(
  network: SocialNetwork,
  connection: Connection,
): ConnectionIssue | null {
  if (needsReconnect(connection)) return 'reconnect'
  if (!isImportOnly(connection)) return null
  return network === 'instagram' ? 'publish_not_allowed' : 'import_only'
}
