import type { Embed } from './embed-library.ts'

const POLL_MS = 200
const SEEK_LANDS_WITHIN = 1
const SEEK_PATIENCE_MS = 3000
const WARM_UP_MS = 2500
const SETTLING_MS = 1500

export type EmbedStatus = { isReady: boolean; isPlaying: boolean; vodDuration: number | null }

export type EmbedDriver = ReturnType<typeof createEmbedDriver>

/**
 * An embed shows no picture and obeys no seek until it has played, so it first plays muted for a
 * moment. The events of that warm-up are not the user's.
 */
export function createEmbedDriver(
  embed: Embed,
  status: EmbedStatus,
  onChange: (status: EmbedStatus) => void,
) {
  let phase: 'idle' | 'warming' | 'settling' = 'idle'
  let phaseTimer: ReturnType<typeof setTimeout> | undefined
  let poller: ReturnType<typeof setInterval> | undefined
  let pendingSeek: { target: number; startedAt: number } | undefined
  let time = 0
  let isStopped = false
  const maxTime = () => status.vodDuration ?? Infinity
  const report = (patch: Partial<EmbedStatus>) => onChange((status = { ...status, ...patch }))

  function enter(next: typeof phase, lastsMs?: number, onTimeout?: () => void): void {
    phase = next
    clearTimeout(phaseTimer)
    if (lastsMs === undefined) return
    phaseTimer = setTimeout(() => {
      phase = 'idle'
      onTimeout?.()
    }, lastsMs)
  }

  function seek(seconds: number): void {
    time = Math.max(0, Math.min(seconds, maxTime()))
    pendingSeek = { target: time, startedAt: Date.now() }
    embed.seek(time)
  }

  function poll(): void {
    const length = status.vodDuration ?? embed.getDuration()
    if (status.vodDuration === null && Number.isFinite(length) && length > 0) {
      report({ vodDuration: length })
    }
    const reported = embed.getCurrentTime()
    if (!Number.isFinite(reported)) return
    if (pendingSeek) {
      const hasLanded = Math.abs(reported - pendingSeek.target) <= SEEK_LANDS_WITHIN
      if (!hasLanded && Date.now() - pendingSeek.startedAt < SEEK_PATIENCE_MS) return
      pendingSeek = undefined
    }
    time = Math.max(0, Math.min(reported, maxTime()))
    if (status.isPlaying && time >= maxTime()) embed.pause()
  }

  function endWarmUp(): void {
    embed.pause()
    seek(0)
    embed.setMuted(false)
    poller ??= setInterval(poll, POLL_MS)
    report({ isReady: true })
  }

  const on: Embed['addEventListener'] = (event, listener) =>
    embed.addEventListener(event, () => isStopped || listener())
  on('video.ready', () => {
    embed.seek(0)
    enter('warming', WARM_UP_MS, endWarmUp)
    embed.setMuted(true)
    embed.play()
  })
  on('playing', () => {
    if (phase === 'idle') report({ isPlaying: true })
    if (phase !== 'warming') return
    enter('settling', SETTLING_MS)
    endWarmUp()
  })
  on('play', () => phase === 'idle' && report({ isPlaying: true }))
  on('pause', () => phase === 'idle' && report({ isPlaying: false }))
  on('ended', () => report({ isPlaying: false }))
  on('playbackBlocked', () => {
    if (phase === 'idle') console.warn('Twitch embed refused playback (autoplay policy)')
    else enter('idle')
  })

  return {
    seek,
    getCurrentTime: () => time,
    play(): void {
      enter('idle')
      if (time >= maxTime()) seek(0)
      embed.play()
    },
    pause(): void {
      enter('idle')
      embed.pause()
    },
    stop(): void {
      isStopped = true
      enter('idle')
      clearInterval(poller)
    },
  }
}
