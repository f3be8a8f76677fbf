/*
 * Loads Twitch's embed script and builds players from the class it puts on the global object.
 * `createEmbed` finds that class only after the promise of `loadTwitchEmbedScript` has resolved,
 * and gives undefined before.
 */
import type { TwitchTarget } from './twitch-links.ts'

const EMBED_SCRIPT_URL = 'https://player.twitch.tv/js/embed/v1.js'

export type EmbedEvent = 'video.ready' | 'play' | 'playing' | 'pause' | 'ended' | 'playbackBlocked'

export type Embed = {
  addEventListener: (event: EmbedEvent, listener: () => void) => void
  seek: (seconds: number) => void
  setMuted: (isMuted: boolean) => void
  play: () => void
  pause: () => void
  getDuration: () => number
  getCurrentTime: () => number
}

type EmbedLibrary = { Player?: new (container: HTMLElement, options: object) => Embed }

const playerClass = () => (globalThis as { Twitch?: EmbedLibrary }).Twitch?.Player

let loading: Promise<void> | undefined

/** Tried once in the page's life. */
export function loadTwitchEmbedScript(): Promise<void> {
  if (playerClass()) return Promise.resolve()
  // Calls made during the load share one promise. A rejected one is kept too, so later calls fail
  // without adding a second script element.
  return (loading ??= new Promise((resolve, reject) => {
    const script = document.createElement('script')
    script.src = EMBED_SCRIPT_URL
    script.async = true
    script.onload = () => resolve()
    script.onerror = () => reject(new Error('Failed to load the Twitch embed script'))
    document.body.append(script)
  }))
}

export function createEmbed(container: HTMLElement, target: TwitchTarget): Embed | undefined {
  const Player = playerClass()
  const behaviour = { controls: false, autoplay: false, muted: false }
  // Twitch plays only in pages whose host name is listed in `parent`.
  const frame = { parent: [location.hostname], width: '100%', height: '100%' }
  return Player && new Player(container, { ...target, ...behaviour, ...frame })
}
