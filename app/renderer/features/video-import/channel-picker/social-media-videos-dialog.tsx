/*
 * Lets the user pick one video from a YouTube or Twitch channel and hands its id to onNext. The
 * search text and the selected id live here and are passed down to the grid, while videos, loading
 * and connection come in as props. The body is chosen in a fixed order: connect notice, grid,
 * spinner, empty notice. The footer shows the chosen video and opens the way on only when there is
 * one.
 */
import { SearchIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  InputGroup,
  ResponsiveDialog,
  Spinner,
  TextField,
} from '../../../design-system/index.ts'
import type { ListedVideo } from '../../../foundation/api/index.ts'
import type { BrowserConnection } from '../../connections/index.ts'
import type { VideoLinkSource } from '../links/index.ts'
import { VideoPicture } from '../pieces/video-picture.tsx'
import {
  ConnectTwitchNotice,
  NoYoutubeVideosNotice,
  TwitchNoBroadcastsNotice,
} from './channel-notices.tsx'
import { type ChannelPaging, SocialVideoGrid } from './social-video-grid.tsx'

/**
 * The keys are the values of platform, which also builds the text keys: 'twitch' leads to
 * twitch_title and subtitle_twitch. A new platform needs an entry here and both texts.
 */
const PLATFORM_PICTURES = {
  youtube: '/icons/platforms/youtube-red.svg',
  twitch: '/icons/platforms/twitch-purple.svg',
}

export type SocialMediaVideosDialogProps = ChannelPaging & {
  open: boolean
  onOpenChange: (open: boolean) => void
  platform: VideoLinkSource
  videos: ListedVideo[]
  isLoading: boolean
  isConnected: boolean
  onConnect: () => void
  browserConnection: BrowserConnection
  /** With the chosen video's id. */
  onNext: (ids: string[]) => void
}

export function SocialMediaVideosDialog(props: SocialMediaVideosDialogProps) {
  const { open, onOpenChange, platform, videos, isConnected, isLoading } = props
  const { t } = useTranslation('setup', { keyPrefix: 'social_media_videos' })
  // Selection and search last as long as this component stays mounted; a change of open alone does
  // not reset them.
  const [selectedId, setSelectedId] = useState<string | null>(null)
  const [search, setSearch] = useState('')
  // Derived on each render and not stored. If videos no longer holds the id, this is undefined,
  // the hint comes back and the next button is disabled. The search text plays no part in it.
  const selected = videos.find(({ id }) => id === selectedId)

  function content() {
    // Asked first, so a Twitch account that is not connected gets the connect notice even if
    // videos are present. YouTube has no such step and goes on to the list.
    if (platform === 'twitch' && !isConnected) {
      return (
        <ConnectTwitchNotice onConnect={props.onConnect} connection={props.browserConnection} />
      )
    }
    // Comes before the loading check, so videos that are already there stay on screen while
    // isLoading is true. The grid gets all props, which include the paging ones.
    if (videos.length > 0) {
      return (
        <SocialVideoGrid
          {...props}
          search={search}
          selectedId={selectedId}
          onSelect={setSelectedId}
        />
      )
    }
    // Has to stand before the empty notices, or they would claim that a channel has no videos
    // while the first ones are still loading.
    if (isLoading)
      return <Spinner size="lg" intent="main" label={t('loading')} className="m-auto" />
    // Twitch is known to be connected at this point, so an empty list can only mean that there are
    // no broadcasts to show.
    return platform === 'twitch' ? <TwitchNoBroadcastsNotice /> : <NoYoutubeVideosNotice />
  }

  return (
    <ResponsiveDialog
      open={open}
      onOpenChange={onOpenChange}
      title={t(`${platform}_title`)}
      closeButtonAriaLabel={t('close')}
      contentSize="lg"
      contentClassName="h-160 *:data-dialog-close:top-7.75"
      raiseAboveModal
      nested
    >
      <header className="flex flex-wrap items-center gap-3 pb-4 md:pr-10">
        <img src={PLATFORM_PICTURES[platform]} alt="" width={40} height={40} draggable={false} />
        <div className="min-w-0 flex-1">
          <p aria-hidden className="text-headline-2">
            {t(`${platform}_title`)}
          </p>
          <p className="text-body-2 text-on-surface-muted">{t(`subtitle_${platform}`)}</p>
        </div>
        {isConnected && videos.length > 0 && (
          <InputGroup leadingIcon={<SearchIcon />} className="md:w-60">
            <TextField
              inputSize="sm"
              value={search}
              onValueChange={setSearch}
              placeholder={t('search_placeholder')}
              aria-label={t('search_placeholder')}
            />
          </InputGroup>
        )}
      </header>
      <div className="-mx-6 flex min-h-0 flex-1 flex-col border-y border-outline max-md:h-[55dvh] max-md:flex-none">
        {content()}
      </div>
      <footer data-dialog-footer="" className="flex items-center gap-2 pt-4 md:-mb-2">
        <div className="flex min-w-0 flex-1 items-center gap-3 text-body-2 max-md:hidden">
          {selected && (
            <VideoPicture url={selected.thumbnail} className="h-9 shrink-0 rounded-medium" />
          )}
          <span className={selected ? 'truncate font-semibold' : 'text-on-surface-muted'}>
            {selected?.title ?? t('pick_hint')}
          </span>
        </div>
        <Button
          size="sm"
          variant="ghost"
          intent="neutral"
          className="max-md:hidden"
          onClick={() => onOpenChange(false)}
        >
          {t('cancel')}
        </Button>
        <Button
          size="sm"
          className="px-5 max-md:flex-1"
          disabled={!selected}
          onClick={() => props.onNext([selected!.id])}
        >
          {t('next')}
        </Button>
      </footer>
    </ResponsiveDialog>
  )
}
