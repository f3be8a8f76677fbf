/*
 * Offers two ways to name a video of one source: a link typed into a form, or a pick from the
 * user's own channel. Both end in the same onDownload call, the pick being turned into a link
 * first. Texts, icon and link functions come from a table indexed by the source, so the panel
 * itself does not branch on YouTube or Twitch.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ConnectionWaitingNotice } from '../../connections/index.ts'
import { SocialMediaVideosDialog } from '../channel-picker/social-media-videos-dialog.tsx'
import { useChannelVideos } from '../channel-picker/use-channel-videos.ts'
import type { VideoLinkSource } from '../links/index.ts'
import { ImportSourceOption } from '../pieces/import-source-option.tsx'
import { ImportStepHeader } from '../pieces/import-step-header.tsx'
import { VideoLinkForm } from '../pieces/video-link-form.tsx'
import { VIDEO_LINK_SOURCES } from './video-link-sources.ts'

type LinkDownloadPanelProps = {
  source: VideoLinkSource
  onBack: () => void
  onDownload: (link: string, title: string | null) => void
}

export function LinkDownloadPanel({ source, onBack, onDownload }: LinkDownloadPanelProps) {
  const { t } = useTranslation()
  const row = VIDEO_LINK_SOURCES[source]
  // Text and error are kept together so that every edit clears the error in the same update. A
  // rejected link stays in the field, marked as invalid, and can be corrected.
  const [field, setField] = useState({ text: '', isInvalid: false })
  // A picked video brings its title along, whereas a typed link is sent with null. The link is
  // built from the id by the same table row that checks typed links. The channel option opens the
  // video list or starts connecting, depending on the connection.
  const channel = useChannelVideos(source, ({ id, title }) =>
    onDownload(row.videoLinkOf(id), title),
  )
  return (
    <>
      <ImportStepHeader title={t(row.title)} description={t(row.body)} onBack={onBack} />
      <VideoLinkForm
        value={field.text}
        onValueChange={(text) => setField({ text, isInvalid: false })}
        onSubmit={(link) =>
          row.isVideoLink(link) ? onDownload(link, null) : setField({ ...field, isInvalid: true })
        }
        label={t(row.placeholder)}
        placeholder={t(row.placeholder)}
        submitLabel={t(row.submit)}
        error={field.isInvalid ? t(row.invalidLink) : null}
      />
      <ImportSourceOption
        icon={<row.channelIcon />}
        title={t('workspace:home.import.choose_from_my_channel')}
        description={
          channel.isConnected
            ? (channel.channelName ?? t(row.channelPick))
            : t('workspace:home.import.connect')
        }
        onClick={channel.open}
      />
      {channel.browserConnection.isWaiting && (
        <ConnectionWaitingNotice platform={source} connection={channel.browserConnection} />
      )}
      <SocialMediaVideosDialog {...channel.dialogProps} />
    </>
  )
}
