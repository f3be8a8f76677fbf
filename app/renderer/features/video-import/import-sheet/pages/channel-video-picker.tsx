/*
 * Lists the videos of a connected channel in the import sheet and reports the one that is pressed.
 * A paged query holds the videos, cached by network and kind, and further pages are loaded by a
 * button. If the service answers that the channel is disconnected, the connect page takes the
 * place of the list and a successful connection runs the query again. Videos that cannot be
 * imported stay visible but disabled, with a reason.
 */
import { useInfiniteQuery } from '@tanstack/react-query'
import { BanIcon, ClockIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Spinner, TabList } from '../../../../design-system/index.ts'
import {
  type ChannelVideo,
  isSocialNetworkDisconnectedError,
  useDomain,
} from '../../../../foundation/api/index.ts'
import { socialsQueryKey } from '../../../../foundation/live-events/index.ts'
import type { VideoLinkSource } from '../../links/index.ts'
import { VideoPicture } from '../../pieces/video-picture.tsx'
import { ImportConnectStep } from './import-connect-step.tsx'

/**
 * For one minute a list counts as fresh, so returning to a tab within that time shows the cached
 * videos without a new request.
 */
const FRESH_MS = 60_000

/**
 * Pairs the kind sent to the service with the translation key of its tab, in the order of the
 * tabs. The first value is what the service receives, so only the second can be changed freely,
 * together with its text.
 */
const CHANNEL_VIDEO_KINDS = [
  ['archive', 'streams'],
  ['highlight', 'highlights'],
  ['clip', 'clips'],
] as const

type ChannelVideoKind = (typeof CHANNEL_VIDEO_KINDS)[number][0]

function useChannelVideosQuery(network: VideoLinkSource, kind: ChannelVideoKind) {
  const { domain } = useDomain()
  return useInfiniteQuery({
    queryKey: [...socialsQueryKey, 'videos', network, kind],
    // The first page is requested with an undefined token, later ones with the token returned by
    // the page before.
    queryFn: ({ pageParam }) =>
      domain.getSocialsContext().listVideos(network, { type: kind, pageToken: pageParam }),
    initialPageParam: undefined as string | undefined,
    // A missing token ends the paging: hasNextPage becomes false and the button disappears. With
    // retry turned off, a failure shows at once instead of after repeated attempts.
    getNextPageParam: ({ nextPageToken }) => nextPageToken,
    staleTime: FRESH_MS,
    retry: false,
  })
}

type ChannelVideoPickerProps = {
  network: VideoLinkSource
  isImporting: boolean
  onPick: (video: ChannelVideo) => void
}

export function ChannelVideoPicker({ network, isImporting, onPick }: ChannelVideoPickerProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet.picker' })
  // The tabs are shown for Twitch only, so for YouTube the kind stays "archive". The scroll area
  // is keyed by kind, which makes a newly chosen tab start at the top.
  const [kind, setKind] = useState<ChannelVideoKind>('archive')
  const query = useChannelVideosQuery(network, kind)
  // Checked before anything else is drawn, so a disconnection found while loading a later page
  // also replaces the tiles already shown. Other errors fall through to the message below the
  // list.
  if (query.isError && isSocialNetworkDisconnectedError(query.error)) {
    return <ImportConnectStep network={network} onConnected={() => void query.refetch()} />
  }

  // Joins the pages in loading order; before the first answer there is no data and the list is
  // empty. The empty text therefore waits for isSuccess, or it would appear next to the spinner.
  // When a later page fails, the loaded tiles remain, with the error and the button under them.
  const videos = query.data?.pages.flatMap((page) => page.videos) ?? []
  const tabs = CHANNEL_VIDEO_KINDS.map(([value, text]) => ({ value, label: t(text) }))
  return (
    <div className="-mb-6 flex flex-col">
      {network === 'twitch' && (
        <TabList tabs={tabs} value={kind} onChange={setKind} ariaLabel={t('kinds')} />
      )}
      <div
        key={kind}
        className="-mx-6 flex h-[min(24rem,48dvh)] flex-col gap-4 overflow-y-auto px-6 pt-4 pb-6 text-body-2 text-on-surface-muted"
      >
        {query.isPending && (
          <Spinner size="md" intent="main" label={t('loading')} className="m-auto" />
        )}
        {query.isSuccess && videos.length === 0 && <p className="m-auto">{t('empty')}</p>}
        {videos.length > 0 && (
          <div className="grid grid-cols-2 items-start gap-x-3 gap-y-4 sm:grid-cols-3">
            {videos.map((video) => (
              <ChannelVideoTile
                key={video.id}
                video={video}
                isImportable={network === 'youtube' || video.importable}
                isBusy={isImporting}
                onPress={() => onPick(video)}
              />
            ))}
          </div>
        )}
        {query.isError && (
          <p role="alert" className="m-auto text-center">
            {t('load_failed')}
          </p>
        )}
        {query.hasNextPage && (
          <Button
            variant="tinted"
            intent="basic"
            size="sm"
            className="self-center"
            isLoading={query.isFetchingNextPage}
            onClick={() => void query.fetchNextPage()}
          >
            {t('load_more')}
          </Button>
        )}
      </div>
    </div>
  )
}

type ChannelVideoTileProps = {
  video: ChannelVideo
  /**
   * Decided by the picker: true for every YouTube video, while a Twitch video follows its own
   * importable flag.
   */
  isImportable: boolean
  isBusy: boolean
  onPress: () => void
}

function ChannelVideoTile({ video, isImportable, isBusy, onPress }: ChannelVideoTileProps) {
  const { t, i18n } = useTranslation('workspace', { keyPrefix: 'import_sheet.picker' })
  // Separates a video that is not ready yet, shown with a clock, from one that cannot be imported,
  // shown with a ban sign. It matters only when the tile is not importable; otherwise the date
  // stands in that place.
  const isComing = video.notImportableReason === 'VOD_NOT_READY'
  // A missing date becomes an empty string, which parses to NaN just as an unreadable one does.
  // Both give null below, so the line stays blank rather than reading "Invalid Date".
  const publishedAt = Date.parse(video.publishedAt ?? '')
  const date = Number.isNaN(publishedAt)
    ? null
    : new Date(publishedAt).toLocaleDateString(i18n.language, { dateStyle: 'medium' })
  return (
    <button
      type="button"
      disabled={isBusy || !isImportable}
      onClick={onPress}
      className="group focus-ring flex flex-col rounded-extra-large text-left transition-opacity disabled:cursor-not-allowed disabled:opacity-dim-2"
    >
      <VideoPicture
        url={video.thumbnailUrl}
        durationMs={video.durationMs}
        className="mb-2 w-full outline-2 outline-offset-2 outline-transparent transition-[outline-color] group-enabled:group-hover:outline-main"
      />
      <span className="line-clamp-2 text-caption-highlight wrap-anywhere text-on-surface">
        {video.title}
      </span>
      <span className="mt-0.5 flex items-center gap-1 text-caption [&_svg]:size-3">
        {!isImportable && (isComing ? <ClockIcon aria-hidden /> : <BanIcon aria-hidden />)}
        {isImportable ? date : t(isComing ? 'ready_soon' : 'not_importable')}
      </span>
    </button>
  )
}
