import { useEffect, useState } from 'react'

import { createEmbedDriver, type EmbedDriver, type EmbedStatus } from './embed-driver.ts'
import { createEmbed, loadTwitchEmbedScript } from './embed-library.ts'
import { twitchTargetOf } from './twitch-links.ts'

const vodDurationCache = new Map<string, number>()

const WAITING: EmbedStatus = { isReady: false, isPlaying: false, vodDuration: null }

/** Plays a Twitch link in the element that `containerRef` is given to. */
export function useTrimPreviewPlayer(mediaUrl: string) {
  const [container, containerRef] = useState<HTMLElement | null>(null)
  const [status, setStatus] = useState(WAITING)
  const [driver, setDriver] = useState<EmbedDriver>()

  useEffect(() => {
    const target = twitchTargetOf(mediaUrl)
    if (!container || !target) return
    const key = 'video' in target ? target.video : target.channel
    const opening = { ...WAITING, vodDuration: vodDurationCache.get(key) ?? null }
    let started: EmbedDriver | undefined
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
      started?.stop()
      setStatus(WAITING)
      container.replaceChildren()
    }
  }, [container, mediaUrl])

  return { ...status, containerRef, player: status.isReady ? driver : undefined }
}
