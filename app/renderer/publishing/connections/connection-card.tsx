/*
 * Draws one social network as a card: its picture, a status badge, the linked account or a
 * description, and the controls to connect, repair or disconnect it. A single issue is derived
 * from the network and its connection, and that value picks the badge, the hint and the main
 * button's label, so the three agree. The card keeps no state of its own and reports presses
 * through the callbacks it is given.
 */
import { CheckIcon, EllipsisIcon, TriangleAlertIcon, UnlinkIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Avatar,
  AvatarFallback,
  AvatarImage,
  Badge,
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  IconButton,
} from '../../design-system/index.ts'
import {
  type ConnectionIssue,
  connectionIssue,
  SOCIAL_NETWORK_NAMES,
} from '../../features/connections/index.ts'
import type { SocialConnection, SocialNetwork } from '../../foundation/api/index.ts'
import { NetworkIcon } from '../publications/index.ts'

/**
 * The card and the badge index this table directly with the issue, so a new ConnectionIssue needs
 * an entry here. The values are translation keys below `modal.connections`.
 */
const ISSUE_TEXTS = {
  reconnect: { tag: 'reconnect_needed', hint: 'reconnect_hint', action: 'reconnect' },
  import_only: { tag: 'import_only', hint: 'import_only_hint', action: 'allow_publishing' },
  publish_not_allowed: {
    tag: 'publish_not_allowed',
    hint: 'publish_not_allowed_hint',
    action: 'allow_publishing',
  },
} as const

export type ConnectionCardProps = {
  network: SocialNetwork
  /**
   * Null means the network is not linked. The card then shows the network's description and a
   * connect button, and leaves the menu out.
   */
  connection: SocialConnection | null
  /**
   * Drives the main button's loading state alone; the disconnect item does not react to it.
   */
  isPending: boolean
  /**
   * Runs for repairs too: reconnecting and allowing publishing go through the same callback as a
   * first connection.
   */
  onConnect: () => void
  onDisconnect: () => void
}

export function ConnectionCard({
  network,
  connection,
  isPending,
  onConnect,
  onDisconnect,
}: ConnectionCardProps) {
  const { t } = useTranslation('settings', { keyPrefix: 'modal.connections' })
  const name = SOCIAL_NETWORK_NAMES[network]
  // The unfiltered finding. Display code has to use `issue` below, or a Twitch account that can
  // only import would get a warning and a button.
  const found = connectionIssue(network, connection)
  // Nobody publishes to Twitch, so there is no permission to ask for.
  const issue = network === 'twitch' && found === 'import_only' ? null : found
  // An issue's own hint wins. Without an issue, a linked Instagram account still gets a hint. For
  // a healthy YouTube account the expression ends as false and for an unlinked network as null,
  // and neither draws a paragraph.
  const hint = issue
    ? ISSUE_TEXTS[issue].hint
    : connection && network === 'instagram' && 'instagram_revoke_hint'
  // A healthy account gets just the menu, an unlinked network just the main button, and an account
  // with an issue both. With an issue the button keeps its default look; a first connection is
  // tinted to stand back.
  return (
    <section
      aria-label={name}
      className="flex flex-col gap-3 rounded-extra-large border border-outline bg-surface p-3.5 dark:bg-surface-variant"
    >
      <div className="flex items-center gap-3">
        <AccountPicture network={network} url={connection?.profilePictureUrl} />
        <div className="min-w-0 flex-1">
          <h3 className="flex flex-wrap items-center gap-x-2 text-body-2 font-semibold">
            {name}
            <ConnectionBadge isConnected={connection !== null} issue={issue} />
          </h3>
          {connection ? (
            <AccountLine network={network} connection={connection} />
          ) : (
            <p className="mt-0.5 text-caption text-on-surface-muted">
              {t(`platforms.${network}.description`)}
            </p>
          )}
        </div>
        {(issue || !connection) && (
          <Button
            size="sm"
            {...(!issue && { variant: 'tinted', intent: 'basic' })}
            isLoading={isPending}
            onClick={onConnect}
          >
            {t(issue ? ISSUE_TEXTS[issue].action : 'connect')}
          </Button>
        )}
        {connection && (
          <DropdownMenu modal={false}>
            <DropdownMenuTrigger asChild>
              <IconButton variant="ghost" intent="neutral" size="sm" aria-label={t('open_menu')}>
                <EllipsisIcon />
              </IconButton>
            </DropdownMenuTrigger>
            <DropdownMenuContent align="end">
              <DropdownMenuItem className="text-error" onSelect={onDisconnect}>
                <UnlinkIcon />
                {t('disconnect')}
              </DropdownMenuItem>
            </DropdownMenuContent>
          </DropdownMenu>
        )}
      </div>
      {hint && (
        <p className="border-t border-outline pt-3 text-caption text-on-surface-muted">{t(hint)}</p>
      )}
    </section>
  )
}

/**
 * The url is undefined both for an unlinked network and for an account without a picture. The
 * network icon then stands alone; otherwise it shrinks to a mark on the picture's corner.
 */
function AccountPicture({ network, url }: { network: SocialNetwork; url: string | undefined }) {
  if (!url) return <NetworkIcon network={network} />
  return (
    <span className="relative shrink-0">
      <Avatar className="size-10">
        <AvatarImage src={url} alt="" />
        <AvatarFallback />
      </Avatar>
      <NetworkIcon
        network={network}
        className="absolute -right-1 -bottom-1 size-5 bg-surface *:size-3"
      />
    </span>
  )
}

/**
 * An issue outranks `isConnected`: a linked account that must reconnect shows the alert and no
 * check mark. The neutral badge has no icon.
 */
function ConnectionBadge({
  isConnected,
  issue,
}: {
  isConnected: boolean
  issue: ConnectionIssue | null
}) {
  const { t } = useTranslation('settings', { keyPrefix: 'modal.connections' })
  return (
    <Badge
      variant="tinted"
      size="sm"
      intent={issue ? 'alert' : isConnected ? 'success' : 'neutral'}
    >
      {issue ? <TriangleAlertIcon /> : isConnected && <CheckIcon />}
      {t(issue ? ISSUE_TEXTS[issue].tag : isConnected ? 'connected' : 'not_connected')}
    </Badge>
  )
}

function AccountLine({
  network,
  connection,
}: {
  network: SocialNetwork
  connection: SocialConnection
}) {
  const { name, displayName } = connection
  const username = network === 'youtube' ? name : name || displayName
  const shown = displayName || name
  return (
    <p className="mt-1 flex items-center gap-1.5 text-caption">
      <span className="truncate">{shown}</span>
      {username && (
        <span className="truncate text-on-surface-muted">@{username.replace(/^@/, '')}</span>
      )}
    </p>
  )
}
