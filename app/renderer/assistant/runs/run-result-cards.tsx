import { LockIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { EditedPoster } from '../../clip-tools/posters/index.ts'
import { formatDurationText, Spinner } from '../../design-system/index.ts'
import { ClipNumber } from '../../features/collection-results/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import { DemoThumbnail } from '../../shell/thumbnails/index.ts'

const BADGE_MARKS = {
  generating: <Spinner size="xs" />,
  ready: <span aria-hidden className="size-1.5 rounded-full bg-success" />,
  locked: <LockIcon aria-hidden className="size-3" />,
}

type ResultBadgeProps = { label: string; tone: keyof typeof BADGE_MARKS }

function ResultBadge({ label, tone }: ResultBadgeProps) {
  return (
    <span className="absolute top-2 left-2 flex h-6 items-center gap-1.5 rounded-full bg-black/60 px-2.5 text-caption-highlight text-white">
      {BADGE_MARKS[tone]}
      {label}
    </span>
  )
}

type RunResultCardProps = {
  title: string
  meta: string
  href?: string
  onClick?: () => void
  thumbnailUrl?: string | null
  /** Stands on the thumbnail. */
  cover?: ReactNode
  badge?: ResultBadgeProps | null
}

export function RunResultCard({
  title,
  meta,
  href,
  onClick,
  thumbnailUrl,
  cover,
  badge,
}: RunResultCardProps) {
  const className = 'group focus-ring flex min-w-0 flex-col rounded-panel text-left'
  const content = (
    <>
      <span className="relative block aspect-16/10 w-full overflow-hidden rounded-panel bg-surface-variant outline -outline-offset-1 outline-outline transition-[outline-color] group-hover:outline-2 group-hover:-outline-offset-2 group-hover:outline-main">
        <DemoThumbnail src={thumbnailUrl} width={320} height={200} />
        {cover}
        {badge && <ResultBadge {...badge} />}
      </span>
      <span className="mt-2 line-clamp-2 px-1 text-body-2 font-semibold wrap-anywhere lg:line-clamp-1">
        {title}
      </span>
      <span className="truncate px-1 text-caption text-on-surface-muted tabular-nums">{meta}</span>
    </>
  )
  if (href)
    return (
      <Link to={href} title={title} className={className}>
        {content}
      </Link>
    )
  return (
    <button type="button" title={title} className={className} onClick={onClick}>
      {content}
    </button>
  )
}

type RunResultCardsProps = {
  conversationId: string
  collectionId?: string | null
  projectIds: readonly string[]
  projects: Conversation['projects']
}

/** As they stand in their chat: clips that have given way since have no number any more, and come last. */
function shownResults(
  projectIds: readonly string[],
  projects: Conversation['projects'],
): NonNullable<Conversation['projects']>[string][] {
  const shown = projectIds.flatMap((projectId) => projects?.[projectId] ?? [])
  const placeOf = ({ number = Number.MAX_SAFE_INTEGER }: (typeof shown)[number]): number => number
  return shown.toSorted((one, other) => placeOf(one) - placeOf(other))
}

export function RunResultCards({
  conversationId,
  collectionId,
  projectIds,
  projects,
}: RunResultCardsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'result' })
  const locale = useAppLocale()
  const shown = shownResults(projectIds, projects)
  if (shown.length === 0) return null
  /** Clips of several films lie in several collections. */
  const pageOf = (own = collectionId): string =>
    own
      ? appPath('collection', { collectionId: own }, locale)
      : appPath('conversationResults', { conversationId }, locale)
  return (
    <section aria-label={t('title')} className="grid w-full grid-cols-2 gap-x-3 gap-y-4">
      {shown.map(({ projectId, title, number, durationMs, posterUrl, headRevision, ...own }) => (
        <RunResultCard
          key={projectId}
          title={title || t('untitled')}
          meta={typeof durationMs === 'number' ? formatDurationText(durationMs / 1000) : t('title')}
          thumbnailUrl={posterUrl}
          cover={
            <>
              <EditedPoster
                projectId={projectId}
                isEdited={headRevision > 1}
                className="absolute inset-0 size-full bg-surface-variant object-contain"
              />
              {number !== undefined && (
                <ClipNumber
                  number={number}
                  label={t('number', { number })}
                  className="absolute top-2 left-2"
                />
              )}
            </>
          }
          href={`${pageOf(own.collectionId ?? undefined)}?${new URLSearchParams({ clip: projectId })}`}
        />
      ))}
    </section>
  )
}
