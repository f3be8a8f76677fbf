/*
 * Shows a channel's videos as a scrolling grid of cards that can be narrowed by a title search and
 * from which one card at a time can be selected. The selection, the search text and the paging
 * state belong to the parent, so the grid only reports presses and asks for another page. That
 * request is made when the scroll position, or a change of size, leaves little content below the
 * visible part. A spinner row stays at the bottom while more pages exist.
 */
import { CheckIcon } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { Badge, Spinner } from '../../../design-system/index.ts'
import type { ListedVideo } from '../../../foundation/api/index.ts'
import { VideoPicture } from '../pieces/video-picture.tsx'

/**
 * Pixels left below the visible part at which the next page is requested.
 */
const NEXT_PAGE_DISTANCE = 120

export type ChannelPaging = {
  hasNextPage: boolean
  isFetchingNextPage: boolean
  fetchNextPage: () => void
}

type SocialVideoGridProps = ChannelPaging & {
  videos: ListedVideo[]
  search: string
  selectedId: string | null
  /**
   * Receives null when the selected card is pressed again, so a press works as a toggle.
   */
  onSelect: (id: string | null) => void
}

export function SocialVideoGrid({
  videos,
  search,
  selectedId,
  onSelect,
  hasNextPage,
  isFetchingNextPage,
  fetchNextPage,
}: SocialVideoGridProps) {
  const { t } = useTranslation('setup', { keyPrefix: 'social_media_videos' })
  const list = useRef<HTMLDivElement>(null)
  // The trimmed text also decides the "latest" badge: a search of only spaces counts as none, and
  // the first card keeps its badge. With a real search the first match need not be the newest
  // video, so no card gets it.
  const wanted = search.trim()
  const found = videos.filter(({ title }) => title.toLowerCase().includes(wanted.toLowerCase()))

  // With a scrollHeight of 1000 and a clientHeight of 400 the overflow is 600, so a scrollTop of
  // 480 leaves 120 and fetches, while 479 leaves 121 and does not. A list that does not overflow,
  // as when a search leaves few cards, asks for nothing. The isFetchingNextPage check keeps a
  // burst of scroll events from requesting the same page again.
  function fetchWhenNearEnd(): void {
    if (!list.current || !hasNextPage || isFetchingNextPage) return
    const { scrollHeight, scrollTop, clientHeight } = list.current
    const overflow = scrollHeight - clientHeight
    if (overflow > 0 && overflow - scrollTop <= NEXT_PAGE_DISTANCE) fetchNextPage()
  }

  // The end also comes near without a scroll: when the window changes, or a page has arrived.
  const onResize = useEffectEvent(fetchWhenNearEnd)
  // The observer is set up once, and the effect event lets it read the current paging props
  // despite the empty dependency list. Both the scroller and the card grid are watched, because a
  // new page makes the grid taller without changing the scroller's own box. The grid has to remain
  // the scroller's first child and be rendered even with no cards.
  useEffect(() => {
    const observer = new ResizeObserver(() => onResize())
    for (const element of [list.current!, list.current!.firstElementChild!])
      observer.observe(element)
    return () => observer.disconnect()
  }, [])

  return (
    <div
      ref={list}
      onScroll={fetchWhenNearEnd}
      className="min-h-0 flex-1 overflow-y-auto px-6 py-5"
    >
      <div className="grid grid-cols-2 items-start gap-x-4 gap-y-5 md:grid-cols-3">
        {found.map((video, index) => (
          <SocialVideoCard
            key={video.id}
            video={video}
            isLatest={index === 0 && !wanted}
            isSelected={video.id === selectedId}
            onPress={() => onSelect(video.id === selectedId ? null : video.id)}
          />
        ))}
      </div>
      {found.length === 0 && (
        <p className="py-24 text-center text-body-2 wrap-anywhere text-on-surface-muted">
          {t('no_results', { search: wanted })}
        </p>
      )}
      {hasNextPage && (
        <div className="grid h-12 place-items-center">
          {isFetchingNextPage && <Spinner size="md" intent="main" label={t('loading')} />}
        </div>
      )}
    </div>
  )
}

type SocialVideoCardProps = {
  video: ListedVideo
  isLatest: boolean
  isSelected: boolean
  onPress: () => void
}

function SocialVideoCard({ video, isLatest, isSelected, onPress }: SocialVideoCardProps) {
  const { t } = useTranslation('setup', { keyPrefix: 'social_media_videos' })
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onPress}
      className="group focus-ring flex flex-col gap-2 rounded-extra-large text-left"
    >
      <VideoPicture
        url={video.thumbnail}
        durationMs={video.duration}
        className="w-full outline-2 outline-offset-2 outline-transparent transition-[outline-color] group-hover:outline-outline group-aria-pressed:outline-main"
      >
        {isLatest && (
          <Badge className="absolute top-2 left-2 bg-white text-black">{t('latest')}</Badge>
        )}
        {isSelected && (
          <span className="absolute top-2 right-2 grid size-6 place-items-center rounded-full bg-main-solid text-white ring-2 ring-white">
            <CheckIcon aria-hidden className="size-3.5 stroke-3" />
            <span className="sr-only">{t('selected')}</span>
          </span>
        )}
      </VideoPicture>
      <span className="line-clamp-2 text-body-2 font-medium wrap-anywhere">{video.title}</span>
    </button>
  )
}
