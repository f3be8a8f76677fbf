/*
 * Loads the videos of a connected channel page by page and prepares the props for the dialog that
 * shows them. Opening either starts a fresh first page or, without a connection, starts
 * connecting, whose success then opens the dialog. Every load takes a number from a shared
 * counter, and only the newest may write its result. A picked id is turned back into its video
 * before it reaches the caller.
 */
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import {
  domainLogger,
  isSocialNetworkDisconnectedError,
  type ListedVideo,
  useDomain,
} from '../../../foundation/api/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import {
  SOCIAL_NETWORK_NAMES,
  useConnectSocialNetwork,
  useRefreshUser,
} from '../../connections/index.ts'
import type { VideoLinkSource } from '../links/index.ts'
import type { SocialMediaVideosDialogProps } from './social-media-videos-dialog.tsx'

type Pages = {
  videos: ListedVideo[]
  nextPageToken?: string | null
  /**
   * Tells the first page, which replaces the list, from a next page, which is added to it; null
   * means that no load is running.
   */
  loading: 'first' | 'next' | null
}

const NO_PAGES: Pages = { videos: [], loading: null }

/** The videos of the person's own channel, which is connected first where it has to be. */
export function useChannelVideos(network: VideoLinkSource, onPicked: (video: ListedVideo) => void) {
  const { t } = useTranslation('setup')
  const { domain } = useDomain()
  const channel = useUser().user?.socialNetworks[network]
  const refreshUser = useRefreshUser()
  const [isOpen, setIsOpen] = useState(false)
  const [isDisconnected, setDisconnected] = useState(false)
  const [{ videos, nextPageToken, loading }, setPages] = useState(NO_PAGES)
  // Number of the newest load. It is a ref because a load that has been waiting must compare
  // itself with the current value, not with the one from its own render.
  const latestLoad = useRef(0)
  // The user data can still list the channel after the service has reported it disconnected, so
  // the local flag overrules it until a connection succeeds.
  const isConnected = Boolean(channel) && !isDisconnected

  const refreshChannel = () =>
    refreshUser().catch((error: unknown) => domainLogger.error('The user was not refreshed', error))

  // Without a token the list is emptied and starts again; with one, the videos already shown are
  // kept and the new page is put behind them.
  async function load(token?: string): Promise<void> {
    const ownLoad = ++latestLoad.current
    const earlier = token ? videos : []
    setPages({ videos: earlier, nextPageToken: token, loading: token ? 'next' : 'first' })
    try {
      const page = await domain.getConnectionsContext().getVideos(network, token)
      if (ownLoad === latestLoad.current)
        setPages({ ...page, videos: [...earlier, ...page.videos], loading: null })
    } catch (error) {
      // A failure of an overtaken load is dropped without a toast, since a newer one now decides
      // what is shown.
      if (ownLoad !== latestLoad.current) return
      // Keeping the token leaves hasNextPage true after a failed next page, so the same page can
      // be requested again.
      setPages({ videos: earlier, nextPageToken: token, loading: null })
      if (isSocialNetworkDisconnectedError(error)) {
        setDisconnected(true)
        void refreshChannel()
      }
      showToast({
        status: 'alert',
        title: t('social_media_videos.load_error.title', {
          platform: SOCIAL_NETWORK_NAMES[network],
        }),
        description: t('social_media_videos.load_error.description'),
      })
    }
  }

  function showVideos(): void {
    setIsOpen(true)
    void load()
  }

  const { connect, isPending, browserConnection } = useConnectSocialNetwork(network, {
    onSuccess() {
      setDisconnected(false)
      void refreshChannel()
      showVideos()
    },
  })

  const dialogProps: SocialMediaVideosDialogProps = {
    open: isOpen,
    onOpenChange: setIsOpen,
    platform: network,
    videos,
    isConnected,
    onConnect: connect,
    browserConnection,
    isLoading: loading === 'first',
    isFetchingNextPage: loading === 'next',
    hasNextPage: Boolean(nextPageToken),
    fetchNextPage() {
      // The loading check stops a second request for the same token while a page is on its way.
      if (nextPageToken && !loading) void load(nextPageToken)
    },
    // Takes the first selected id. The dialog closes even if no loaded video has that id, but
    // onPicked is then not called.
    onNext([id]) {
      const video = videos.find((loaded) => loaded.id === id)
      setIsOpen(false)
      if (video) onPicked(video)
    },
  }
  return {
    open: isConnected ? showVideos : connect,
    isConnected,
    isConnecting: isPending,
    channelName: channel?.displayName || channel?.name || null,
    browserConnection,
    dialogProps,
  }
}
