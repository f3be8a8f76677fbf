/**
 * Recognises Twitch links and reads the video or channel to embed from their path.
 */
const TWITCH_DOMAIN = 'twitch.tv'

export type TwitchTarget = { video: string } | { channel: string }

function twitchUrlOf(text: string): URL | null {
  const url = URL.parse(text)
  // The dots let subdomains match, but not a host that merely ends in the same letters.
  return url && `.${url.hostname}`.endsWith(`.${TWITCH_DOMAIN}`) ? url : null
}

export const isTwitchUrl = (text: string): boolean => twitchUrlOf(text) !== null

export function twitchTargetOf(text: string): TwitchTarget | null {
  const path = twitchUrlOf(text)?.pathname ?? ''
  const video = /^\/videos\/(\d+)/.exec(path)?.[1]
  const channel = /^\/(\w+)\/?$/.exec(path)?.[1]
  if (video) return { video }
  return channel ? { channel } : null
}
