import { ChevronRightIcon, ClockIcon, DownloadIcon, SparklesIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Badge, Button, ButtonExport, Spinner } from '../../design-system/index.ts'
import type { SocialConnectionHandle } from '../../features/connections/index.ts'
import type { Publication } from '../../foundation/api/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { useInstagramConnectAvailable } from '../connections/index.ts'
import type { PostSuggestions } from '../forms/index.ts'
import {
  formatDateTime,
  isYoutubeShort,
  NetworkIcon,
  networkOf,
  type PublishTarget,
  refusalOfPost,
  TARGET_PLATFORMS,
  usePendingScheduledPublications,
} from '../publications/index.ts'
import type { ExportProject } from './export-request.ts'
import { StepHeading } from './step-heading.tsx'
import type { PublishConnections } from './use-publish-target.ts'

const INSTAGRAM_DURATION_LIMITS = { reel: { min: 3, max: 900 }, story: { min: 3, max: 60 } }

export type ExportChoiceViewProps = {
  project: ExportProject
  suggestionStatus: PostSuggestions['status']
  connections: PublishConnections
  onPublish: (target: PublishTarget) => void
  onViewScheduled: (publication: Publication) => void
  /** Without it the view offers publishing alone. */
  onDownload?: () => void
}

type TargetRow = { target: PublishTarget; title: string; subtitle: string; isUnfit?: boolean }

export function ExportChoiceView({
  project,
  suggestionStatus,
  connections,
  onPublish,
  onViewScheduled,
  onDownload,
}: ExportChoiceViewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const rows = useTargetRows(project)
  const scheduled = usePendingScheduledPublications(project.id).toSorted(
    (a, b) => Date.parse(a.scheduleAt) - Date.parse(b.scheduleAt),
  )
  const { user } = useUser()
  const { error, browserConnection } = connections.instagram
  // The browser keeps to itself why an account was not connected; this is the usual reason.
  const mayNeedProfessional = browserConnection.isUnfinished && !user?.socialNetworks.instagram
  const needsProfessional =
    refusalOfPost(error)?.reason === '422 InstagramAccountNotProfessionalException'
  return (
    <div className="-mx-6 flex flex-col gap-4 overflow-y-auto px-6 pb-2 *:shrink-0">
      <div className="flex h-6 justify-center" role="status">
        {suggestionStatus !== 'idle' && (
          <Badge variant="tinted" intent="main" size="sm">
            <SparklesIcon />
            {t(`magic_post_${suggestionStatus}`)}
          </Badge>
        )}
      </div>
      <StepHeading
        title={t(onDownload ? 'title' : 'publish_title')}
        description={t(onDownload ? 'description' : 'publish_description')}
      />
      <ul className="flex flex-col gap-2">
        {rows.map((row) => (
          <li key={row.target}>
            <PublishTargetButton
              row={row}
              connection={connections[networkOf(row.target)]}
              onPress={() => onPublish(row.target)}
            />
            <ScheduledNotice
              publication={scheduled.find(({ platform }) =>
                TARGET_PLATFORMS[row.target].includes(platform),
              )}
              onView={onViewScheduled}
            />
          </li>
        ))}
      </ul>
      {(needsProfessional || mayNeedProfessional) && (
        <AlertBanner intent={needsProfessional ? 'danger' : 'info'}>
          <div>
            <p className="font-semibold">{t('instagram.not_professional_title')}</p>
            <p>{t('instagram.not_professional_next_step')}</p>
          </div>
        </AlertBanner>
      )}
      {onDownload && (
        <ButtonExport onClick={onDownload}>
          <DownloadIcon />
          {t('download_button')}
        </ButtonExport>
      )}
    </div>
  )
}

function useTargetRows(project: ExportProject): TargetRow[] {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const hasInstagram = useInstagramConnectAvailable()
  const isShort = isYoutubeShort(project)
  const instagramRow = (kind: 'reel' | 'story') => {
    if (!hasInstagram) return undefined
    const issue = instagramDurationIssue(kind, project.durationSeconds)
    return {
      title: t(`instagram.publish_${kind}`),
      subtitle: t(issue ? `instagram.${kind}_${issue}` : `instagram.post_${kind}`),
      isUnfit: issue !== undefined,
    }
  }
  const rows: Record<PublishTarget, Omit<TargetRow, 'target'> | undefined> = {
    tiktok: { title: t('publish_tiktok'), subtitle: t('post_tiktok') },
    youtube: {
      title: t(isShort ? 'publish_youtube_shorts' : 'publish_youtube'),
      subtitle: t(isShort ? 'post_shorts' : 'post_youtube'),
    },
    instagramReel: instagramRow('reel'),
    instagramStory: instagramRow('story'),
  }
  return (Object.keys(rows) as PublishTarget[]).flatMap((target) => {
    const row = rows[target]
    return row ? { target, ...row } : []
  })
}

function instagramDurationIssue(kind: 'reel' | 'story', seconds: number) {
  if (!(seconds > 0)) return undefined
  const { min, max } = INSTAGRAM_DURATION_LIMITS[kind]
  return seconds < min ? 'too_short' : seconds > max ? 'too_long' : undefined
}

function PublishTargetButton({
  row,
  connection,
  onPress,
}: {
  row: TargetRow
  connection: SocialConnectionHandle
  onPress: () => void
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const network = networkOf(row.target)
  // A connection that is being made in the browser may have been left there: it can be begun again.
  const { isWaiting, isUnfinished } = connection.browserConnection
  const isConnecting = !row.isUnfit && (connection.isPending || (isWaiting && !isUnfinished))
  const connecting = t(network === 'instagram' ? 'instagram.connecting' : `connecting_${network}`)
  return (
    <button
      type="button"
      disabled={row.isUnfit || connection.isPending}
      onClick={onPress}
      className="focus-ring flex min-h-16 w-full items-center gap-3 rounded-extra-large border border-outline px-3 py-2 text-left transition-colors enabled:hover:bg-wash/5 disabled:opacity-60"
    >
      <NetworkIcon network={network} />
      <span className="min-w-0 flex-1">
        <span className="block text-body-2 font-semibold">{row.title}</span>
        <span className="block text-caption text-on-surface-muted">
          {isConnecting ? connecting : row.subtitle}
        </span>
      </span>
      {isConnecting ? (
        <Spinner size="sm" />
      ) : (
        <ChevronRightIcon aria-hidden className="size-4 text-on-surface-muted" />
      )}
    </button>
  )
}

function ScheduledNotice({
  publication,
  onView,
}: {
  publication: Publication | undefined
  onView: (publication: Publication) => void
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const locale = useAppLocale()
  if (!publication) return null
  return (
    <p className="flex flex-wrap items-center gap-1.5 px-3 pt-1.5 text-caption text-on-surface-muted">
      <ClockIcon aria-hidden className="size-3.5" />
      {t('scheduled_for', { date: formatDateTime(publication.scheduleAt, locale) })} ·
      <Button variant="link" size="sm" className="text-caption" onClick={() => onView(publication)}>
        {t('view_in_calendar')}
      </Button>
    </p>
  )
}
