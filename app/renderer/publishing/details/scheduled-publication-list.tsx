/*
 * Lists posts as cards that expand one at a time, and plays a chosen video in the full-screen
 * viewer. Expanding a card mounts its details, and that mount loads the full post. Pressing the
 * watch button hands the loaded post up to the outer component, which keeps it beside the list and
 * not inside it, so the viewer outlives a hidden list or a collapsed card.
 */
import { ChevronDownIcon, ClockIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn, Skeleton, Spinner } from '../../design-system/index.ts'
import type { Publication, PublicationDetail } from '../../foundation/api/index.ts'
import { clockTimeOf, usePublication } from '../publications/index.ts'
import { CancelScheduleButton } from './cancel-schedule-button.tsx'
import { MissingAccount, PublicationFacts, StatusPill, Thumbnail } from './publication-facts.tsx'
import { PublicationViewer } from './publication-viewer.tsx'

export type ScheduledPublicationListProps = {
  events: readonly Publication[]
  isLoading: boolean
  /** A video that is being watched goes on while its list has no place on the page. */
  isHidden?: boolean
}

/** One day's posts on a phone. */
export function ScheduledPublicationList({
  isHidden = false,
  ...list
}: ScheduledPublicationListProps) {
  // Kept apart from `isWatching` and not cleared on closing, so the viewer stays mounted with its
  // post while the dialog closes.
  const [watched, setWatched] = useState<PublicationDetail>()
  const [isWatching, setWatching] = useState(false)
  // Stores the detail as it was when pressed; a later refetch does not touch the video being
  // watched.
  const watch = (detail: PublicationDetail) => {
    setWatched(detail)
    setWatching(true)
  }
  // Hiding unmounts the card list, so the expanded card is forgotten, while the viewer beside it
  // plays on.
  return (
    <>
      {!isHidden && <CardList {...list} onWatch={watch} />}
      {watched && (
        <PublicationViewer open={isWatching} onOpenChange={setWatching} event={watched} />
      )}
    </>
  )
}

type CardListProps = Omit<ScheduledPublicationListProps, 'isHidden'> & Pick<CardProps, 'onWatch'>

function CardList({ events, isLoading, onWatch }: CardListProps) {
  const { t } = useTranslation('calendar', { keyPrefix: 'scheduledList' })
  // A single id means that opening one card closes the other. If that post leaves the list, the id
  // matches nothing and no card is open.
  const [expandedId, setExpandedId] = useState<string>()
  // Placeholders appear just while there is nothing to show; a reload over existing posts keeps
  // the cards on screen. The class strings serve as keys, so they must differ.
  if (events.length === 0 && isLoading) {
    return ['h-5 w-32', 'h-20', 'h-20 opacity-60'].map((size) => (
      <Skeleton key={size} className={size} />
    ))
  }
  // Loading has been ruled out above, so an empty list here really means no posts.
  if (events.length === 0)
    return <p className="py-8 text-center text-body-2 text-on-surface-muted">{t('empty')}</p>
  return (
    <section className="flex flex-col gap-2">
      <h2 className="text-body-1 font-semibold">{t('title')}</h2>
      {events.map((event) => (
        <ScheduledPublicationCard
          key={event.id}
          event={event}
          isExpanded={event.id === expandedId}
          onWatch={onWatch}
          onToggle={() => setExpandedId(event.id === expandedId ? undefined : event.id)}
        />
      ))}
    </section>
  )
}

type CardProps = {
  event: Publication
  isExpanded: boolean
  onToggle: () => void
  onWatch: (detail: PublicationDetail) => void
}

/**
 * CardDetails exists just while the card is expanded, so a collapsed card fetches no detail. For
 * the same reason `onToggle` can serve as `onCancelled`: at that point toggling can only collapse.
 */
function ScheduledPublicationCard({ event, isExpanded, onToggle, onWatch }: CardProps) {
  const { t } = useTranslation('calendar')
  return (
    <article className="rounded-extra-large border border-outline bg-surface">
      <button
        type="button"
        aria-expanded={isExpanded}
        onClick={onToggle}
        className="focus-ring flex w-full items-center gap-3 rounded-[inherit] p-3 text-left"
      >
        <span className="flex aspect-3/4 w-11 shrink-0 overflow-hidden rounded-large bg-wash/8">
          <Thumbnail url={event.thumbnailPreview} />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block truncate text-body-2 font-semibold">
            {event.title || t('eventDialog.title')}
          </span>
          <span className="mt-1 flex items-center gap-1.5 text-caption text-on-surface-muted tabular-nums">
            <StatusPill status={event.status} />
            <ClockIcon aria-hidden className="ml-1 size-3.5" />
            {clockTimeOf(event.scheduleAt)}
          </span>
        </span>
        <ChevronDownIcon
          aria-hidden
          className={cn('size-4 text-on-surface-muted', isExpanded && 'rotate-180')}
        />
      </button>
      {isExpanded && <CardDetails {...{ event, onWatch }} onCancelled={onToggle} />}
    </article>
  )
}

type CardDetailsProps = Pick<CardProps, 'event' | 'onWatch'> & { onCancelled: () => void }

function CardDetails({ event, onWatch, onCancelled }: CardDetailsProps) {
  const { t } = useTranslation('calendar')
  const { data: detail, isLoading } = usePublication(event.id)
  // A thumbnail wins, even while the detail is loading. Without one, the video element itself
  // serves as the still, loading metadata and not playing. With neither, a spinner shows during
  // the load and the film icon after it.
  const stillOfVideo = !event.thumbnailPreview && detail?.videoUrl
  // The status-dependent parts use the listed `event`, so a cancel button goes away when the
  // list's copy changes. The watch button waits for a video address; the extra `detail &&`
  // satisfies the type checker.
  return (
    <div className="flex flex-col gap-3 p-3 pt-0">
      <div className="flex h-54.5 overflow-hidden rounded-large bg-wash/8">
        {stillOfVideo ? (
          <video src={stillOfVideo} muted playsInline preload="metadata" className="size-full" />
        ) : isLoading && !event.thumbnailPreview ? (
          <Spinner className="m-auto" />
        ) : (
          <Thumbnail url={event.thumbnailPreview} className="object-contain" />
        )}
      </div>
      {detail?.description && (
        <p className="text-body-2 wrap-anywhere whitespace-pre-line text-on-surface-muted">
          {detail.description}
        </p>
      )}
      <MissingAccount detail={detail} />
      <PublicationFacts event={event} accountName={detail?.accountName} className="grid-cols-2" />
      <Button disabled={!detail?.videoUrl} onClick={() => detail && onWatch(detail)}>
        {t('eventDialog.watchClip')}
      </Button>
      <CancelScheduleButton event={event} onCancelled={onCancelled} />
    </div>
  )
}
