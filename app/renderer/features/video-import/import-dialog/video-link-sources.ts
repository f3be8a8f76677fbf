import { TwitchIcon, YouTubeIcon } from '../../../design-system/index.ts'
import {
  isTwitchVideoLink,
  isYoutubeVideoLink,
  twitchVideoUrl,
  youtubeWatchUrl,
} from '../links/index.ts'

/** A YouTube video is downloaded to this computer; a Twitch video is imported on the service. */
export const VIDEO_LINK_SOURCES = {
  youtube: {
    title: 'workspace:home.import.youtube_local_title',
    body: 'workspace:home.import.local_body',
    submit: 'desktop:link.download',
    placeholder: 'desktop:link.youtube_placeholder',
    invalidLink: 'desktop:link.youtube_invalid',
    channelPick: 'workspace:home.import.my_channel_pick',
    channelIcon: YouTubeIcon,
    isVideoLink: isYoutubeVideoLink,
    videoLinkOf: youtubeWatchUrl,
  },
  twitch: {
    title: 'workspace:home.import.twitch_local_title',
    body: 'workspace:home.import.twitch_server_body',
    submit: 'desktop:link.import',
    placeholder: 'desktop:link.twitch_placeholder',
    invalidLink: 'desktop:link.twitch_invalid',
    channelPick: 'workspace:home.import.pick_stream',
    channelIcon: TwitchIcon,
    isVideoLink: isTwitchVideoLink,
    videoLinkOf: twitchVideoUrl,
  },
} as const
