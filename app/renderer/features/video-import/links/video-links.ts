/**
 * Recognises YouTube and Twitch addresses, reads ids from them and builds addresses from ids. The
 * strict checks compare the exact host and the shape of the path, and parseVideoLink builds on
 * them to name the source. The key and thumbnail functions read an id without testing its shape,
 * so they expect links whose source is already known.
 */
const YOUTUBE_SITE_HOSTS = ['youtube.com', 'www.youtube.com', 'm.youtube.com', 'music.youtube.com']
/**
 * The nocookie host counts for strict recognition but is not among the site hosts, so
 * youtubeIdOfLink gives null for its addresses.
 */
const YOUTUBE_HOSTS = [...YOUTUBE_SITE_HOSTS, 'www.youtube-nocookie.com']
const YOUTUBE_SHORT_HOST = 'youtu.be'
const TWITCH_HOSTS = ['twitch.tv', 'www.twitch.tv', 'm.twitch.tv']
const TWITCH_CLIPS_HOST = 'clips.twitch.tv'
const YOUTUBE_PICTURES = 'https://i.ytimg.com/vi'
const PLATFORM_HOSTS = [...YOUTUBE_HOSTS, YOUTUBE_SHORT_HOST, ...TWITCH_HOSTS, TWITCH_CLIPS_HOST]

export const YOUTUBE_STUDIO_URL = 'https://studio.youtube.com'
export const TWITCH_STREAM_SETTINGS_URL = 'https://dashboard.twitch.tv/settings/stream'

export type VideoLinkSource = 'youtube' | 'twitch'

/** The link is kept exactly as it was given. */
export type VideoLink = { source: VideoLinkSource; link: string }

function parseWebLink(text: string): URL | null {
  const url = URL.parse(text.trim())
  return url?.protocol === 'https:' || url?.protocol === 'http:' ? url : null
}

export function isYoutubeVideoLink(text: string): boolean {
  const url = parseWebLink(text)
  if (url?.hostname === YOUTUBE_SHORT_HOST) return /^\/[\w-]{11}\/?$/.test(url.pathname)
  if (!url || !YOUTUBE_HOSTS.includes(url.hostname)) return false
  // On /watch the id comes from the v parameter, wherever it stands in the query. The other forms
  // carry it in the path, and nothing but one slash may follow it.
  return url.pathname === '/watch'
    ? /^[\w-]{11}$/.test(url.searchParams.get('v') ?? '')
    : /^\/(shorts|live|embed)\/[\w-]{11}\/?$/.test(url.pathname)
}

export function isTwitchVideoLink(text: string): boolean {
  const url = parseWebLink(text)
  if (url?.hostname === TWITCH_CLIPS_HOST) return /^\/[\w-]+\/?$/.test(url.pathname)
  if (!url || !TWITCH_HOSTS.includes(url.hostname)) return false
  // Accepts /videos/12 and /some_one/clip/A-b. A channel's own page has neither form and is
  // refused.
  return /^\/(videos\/\d+|\w+\/clip\/[\w-]+)\/?$/.test(url.pathname)
}

/** Tells a clip from a stream among links that are known to be Twitch's. */
export function isTwitchClipLink(text: string): boolean {
  // The second test runs on the raw text, so it also works for an address that does not parse,
  // such as one without a scheme.
  return parseWebLink(text)?.hostname === TWITCH_CLIPS_HOST || /\/clip\//i.test(text)
}

export function parseVideoLink(text: string): VideoLink | null {
  if (isYoutubeVideoLink(text)) return { source: 'youtube', link: text }
  return isTwitchVideoLink(text) ? { source: 'twitch', link: text } : null
}

/** Any address of the two platforms, a channel or a playlist too. */
export function isVideoPlatformLink(text: string): boolean {
  return PLATFORM_HOSTS.includes(parseWebLink(text)?.hostname ?? '')
}

function youtubeIdOfUrl({ hostname, pathname, searchParams }: URL): string | null {
  // A path begins with a slash, so the first piece is empty and skipped: /shorts/ID gives "shorts"
  // and ID. On the short host the id is already the first piece.
  const [, first, second] = pathname.split('/')
  if (hostname === YOUTUBE_SHORT_HOST) return first || null
  return (pathname === '/watch' ? searchParams.get('v') : second) || null
}

/** Links with one key lead to one video. */
export function videoLinkKey({ source, link }: VideoLink): string {
  const url = parseWebLink(link)
  if (!url) return `${source}:${link}`
  // Without an id the whole address becomes the key, so that such links do not all count as one
  // video.
  if (source === 'youtube') return `youtube:${youtubeIdOfUrl(url) ?? url.href}`
  return `twitch:${url.hostname.replace(/^(www|m)\./, '')}${url.pathname.replace(/\/$/, '')}`
}

/** A loose reading that leaves the id's shape untested: enough to offer its page in Studio. */
export function youtubeIdOfLink(text: string): string | null {
  const url = URL.parse(text.trim())
  if (url?.hostname === YOUTUBE_SHORT_HOST) return youtubeIdOfUrl(url)
  if (!url || !YOUTUBE_SITE_HOSTS.includes(url.hostname)) return null
  const inPath = /^\/(?:shorts|live|embed)\/([^/]+)/.exec(url.pathname)?.[1]
  return url.searchParams.get('v') || (inPath ?? null)
}

/** For links that are known to be YouTube's. */
export function youtubeThumbnailUrl(link: string): string | null {
  const url = parseWebLink(link)
  const id = url && youtubeIdOfUrl(url)
  return id && `${YOUTUBE_PICTURES}/${id}/mqdefault.jpg`
}

export const youtubeHqThumbnailUrl = (id: string): string =>
  `${YOUTUBE_PICTURES}/${id}/hqdefault.jpg`

export const youtubeWatchUrl = (id: string): string =>
  `https://www.youtube.com/watch?v=${encodeURIComponent(id)}`

export const twitchVideoUrl = (id: string): string =>
  `https://www.twitch.tv/videos/${encodeURIComponent(id)}`

/**
 * Ids from youtubeIdOfLink are not tested for their shape; encoding keeps such an id within its
 * one path segment.
 */
export const youtubeStudioEditUrl = (id: string): string =>
  `${YOUTUBE_STUDIO_URL}/video/${encodeURIComponent(id)}/edit`
