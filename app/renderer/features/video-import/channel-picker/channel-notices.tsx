/*
 * Provides the messages that stand in for the video grid when there is nothing to pick from:
 * Twitch is not connected, or the channel has no videos. They share one centred layout with a
 * picture, whose empty alt text makes screen readers skip it. Only the Twitch notice about missing
 * broadcasts has state of its own, for the guide it can open.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, TranslatedRichText } from '../../../design-system/index.ts'
import { type BrowserConnection, ConnectionWaitingNotice } from '../../connections/index.ts'
import { TwitchVodGuideDialog } from './twitch-vod-guide-dialog.tsx'

const TWITCH_PICTURE = '/images/icons/twitch-3d.svg'

function ChannelNotice({ picture, children }: { picture: string; children: ReactNode }) {
  return (
    <div className="m-auto flex max-w-md flex-col items-center gap-4 p-6 text-center text-body-2 text-on-surface-muted">
      <img src={picture} alt="" width={112} height={112} draggable={false} />
      {children}
    </div>
  )
}

export function ConnectTwitchNotice({
  onConnect,
  connection,
}: {
  /**
   * Called by the button, which gives way to the waiting notice while connection.isWaiting is
   * true, so it cannot be pressed a second time in between.
   */
  onConnect: () => void
  connection: BrowserConnection
}) {
  const { t } = useTranslation('setup')
  return (
    <ChannelNotice picture={TWITCH_PICTURE}>
      <p>{t('social_media_videos.not_connected')}</p>
      {connection.isWaiting ? (
        <ConnectionWaitingNotice
          platform="twitch"
          connection={connection}
          className="text-on-surface"
        />
      ) : (
        <Button size="sm" onClick={onConnect}>
          {t('social_media_videos.connect')}
        </Button>
      )}
    </ChannelNotice>
  )
}

export function NoYoutubeVideosNotice() {
  const { t } = useTranslation('setup')
  return (
    <ChannelNotice picture="/images/icons/empty-state-video.svg">
      <p>{t('social_media_videos.empty_youtube')}</p>
    </ChannelNotice>
  )
}

export function TwitchNoBroadcastsNotice() {
  const [isGuideOpen, setGuideOpen] = useState(false)
  // The element has no text of its own and is handed to TranslatedRichText under the name guide,
  // so that name has to match the one used in the translation.
  const guide = (
    <button
      type="button"
      onClick={() => setGuideOpen(true)}
      className="focus-ring rounded-medium font-semibold text-main underline underline-offset-2"
    />
  )
  return (
    <ChannelNotice picture={TWITCH_PICTURE}>
      <p>
        <TranslatedRichText textKey="setup:social_media_videos.empty_twitch" elements={{ guide }} />
      </p>
      <TwitchVodGuideDialog open={isGuideOpen} onOpenChange={setGuideOpen} />
    </ChannelNotice>
  )
}
