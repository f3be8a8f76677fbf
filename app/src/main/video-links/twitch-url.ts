/*
 * Decides by host and path whether a link names a Twitch recording. Parsing lowercases the host,
 * so exact comparison is enough, and the query plays no part.
 */
import { webAddressOf } from './link-address.ts'

const TWITCH_CLIPS_HOST = 'clips.twitch.tv'
const TWITCH_HOSTS = ['twitch.tv', 'www.twitch.tv', 'm.twitch.tv']

const CLIPS_HOST_PATH = /^\/[A-Za-z0-9_-]+\/?$/
const VOD_PATH = /^\/videos\/[0-9]+\/?$/
const CHANNEL_CLIP_PATH = /^\/[A-Za-z0-9_]+\/clip\/[A-Za-z0-9_-]+\/?$/

/** Past broadcasts and clips; not a channel's page or a running stream. */
export const isTwitchRecordingUrl = (text: string): boolean => {
  const address = webAddressOf(text)
  if (!address) return false
  const { hostname, pathname } = address
  // This host takes a single path segment, so `/videos/123` fails here although it passes on the
  // main hosts.
  if (hostname === TWITCH_CLIPS_HOST) return CLIPS_HOST_PATH.test(pathname)
  const isRecording = VOD_PATH.test(pathname) || CHANNEL_CLIP_PATH.test(pathname)
  return TWITCH_HOSTS.includes(hostname) && isRecording
}
