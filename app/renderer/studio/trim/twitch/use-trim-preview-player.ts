/*
 * Ties an embed and its driver to the life of a React component. Once there is a container and a
 * link that names a target, an effect loads the script, creates the driver and copies its status
 * into state. The span travels in an effect of its own, so trimming doesn't rebuild the embed.
 */
import { useEffect, useState } from 'react'

import {
  createEmbedDriver,
  type EmbedDriver,
  type EmbedStatus,
  type PreviewSpan,
} from './embed-driver.ts'
import { createEmbed, loadTwitchEmbedScript } from './embed-library.ts'
import { twitchTargetOf } from './twitch-links.ts'

/**
 * Outlives the embeds, so a link opened again has its length before the new embed reports one.
 */
const vodDurationCache = new Map<string, number>()

const WAITING: EmbedStatus = { isReady: false, isPlaying: false, vodDuration: null }

/**
 * Controls that do nothing, so callers need no check while no embed is ready.
 */
const NO_EMBED: Omit<EmbedDriver, 'setSpan' | 'stop'> = {
  seek() {},
  play() {},
  pause() {},
  togglePlayPause() {},
  getCurrentTime: () => 0,
  subscribeTime: () => () => {},
}

type Preview = PreviewSpan & { mediaUrl: string | null }

/** Plays part of a Twitch link in the element that `containerRef` is given to. */
export function useTrimPreviewPlayer({ mediaUrl, trimStart, duration }: Preview) {
  const [container, containerRef] = useState<HTMLElement | null>(null)
  const [status, setStatus] = useState(WAITING)
  const [driver, setDriver] = useState<EmbedDriver>()

  useEffect(() => {
    const target = mediaUrl === null ? null : twitchTargetOf(mediaUrl)
    if (!container || !target) return
    const key = 'video' in target ? target.video : target.channel
    const opening = { ...WAITING, vodDuration: vodDurationCache.get(key) ?? null }
    let started: EmbedDriver | undefined
    // The script may arrive after the link has changed or the component has gone; `start` then
    // creates nothing.
    let isWanted = true

    function start(): void {
      const embed = isWanted && createEmbed(container!, target!)
      if (!embed) return
      started = createEmbedDriver(embed, opening, (next) => {
        if (next.vodDuration !== null) vodDurationCache.set(key, next.vodDuration)
        setStatus(next)
      })
      setStatus(opening)
      setDriver(started)
    }

    loadTwitchEmbedScript().then(start, () => console.warn('Twitch embed script failed to load'))
    return () => {
      isWanted = false
      // Silences the old driver, so that no late event overwrites the status reset below.
      started?.stop()
      setStatus(WAITING)
      setDriver(undefined)
      container.replaceChildren()
    }
  }, [container, mediaUrl])

  // Depends on `driver` as well, because a new one starts with the whole video as its span.
  useEffect(() => driver?.setSpan({ trimStart, duration }), [driver, trimStart, duration])

  // A press during the warm-up would end it before the embed obeys.
  const player = status.isReady ? driver : undefined
  const { seek, play, pause, togglePlayPause, getCurrentTime, subscribeTime } = player ?? NO_EMBED
  return {
    ...status,
    containerRef,
    seek,
    play,
    pause,
    togglePlayPause,
    getCurrentTime,
    subscribeTime,
    player,
  }
}
