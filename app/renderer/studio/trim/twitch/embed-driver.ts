/*
 * Plays one span of a Twitch video and keeps a status and a clock for it. Events of the embed and
 * a repeated poll come in; the status goes out through `onChange`, and the time, counted from the
 * start of the span, through a live value. 'video.ready' starts the warm-up, and `endWarmUp`
 * rewinds, starts the poll and reports ready. `phase` decides whether play and pause events count,
 * and `pendingSeek` whether the poll believes the embed's position.
 */
import { createLive } from '../../../foundation/live-value/index.ts'
import type { Embed } from './embed-library.ts'

const POLL_MS = 200
const SEEK_LANDS_WITHIN = 1
const SEEK_PATIENCE_MS = 3000
const WARM_UP_MS = 2500
const SETTLING_MS = 1500

export type EmbedStatus = { isReady: boolean; isPlaying: boolean; vodDuration: number | null }

/** The part that plays, in seconds of the media. All other times count from its start. */
export type PreviewSpan = { trimStart: number; duration: number }

const WHOLE_VIDEO: PreviewSpan = { trimStart: 0, duration: Infinity }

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
  let span = WHOLE_VIDEO
  let phase: 'idle' | 'warming' | 'settling' = 'idle'
  let phaseTimer: ReturnType<typeof setTimeout> | undefined
  let poller: ReturnType<typeof setInterval> | undefined
  let pendingSeek: { target: number; startedAt: number } | undefined
  const time = createLive(0)
  let isStopped = false
  // The last time that can be reached: with a trimStart of 90, a duration of 30 and a video of 100
  // seconds it is 10. While the length is unknown, the span alone sets the limit.
  const maxTime = () =>
    Math.min(span.duration, Math.max(0, (status.vodDuration ?? Infinity) - span.trimStart))
  const report = (patch: Partial<EmbedStatus>) => onChange((status = { ...status, ...patch }))

  // Replaces the running timer, so an earlier phase can't end a later one. Without `lastsMs` the
  // phase stays until the next call.
  function enter(next: typeof phase, lastsMs?: number, onTimeout?: () => void): void {
    phase = next
    clearTimeout(phaseTimer)
    if (lastsMs === undefined) return
    phaseTimer = setTimeout(() => {
      phase = 'idle'
      onTimeout?.()
    }, lastsMs)
  }

  function seek(seconds: number, andPlay = false): void {
    const reached = Math.max(0, Math.min(seconds, maxTime()))
    const target = span.trimStart + reached
    pendingSeek = { target, startedAt: Date.now() }
    embed.seek(target)
    time.set(reached)
    if (andPlay) embed.play()
  }

  function poll(): void {
    const length = status.vodDuration ?? embed.getDuration()
    // An embed that doesn't know its length yet may give 0 or NaN; the first usable value is kept.
    if (status.vodDuration === null && Number.isFinite(length) && length > 0) {
      report({ vodDuration: length })
    }
    const reported = embed.getCurrentTime()
    if (!Number.isFinite(reported)) return
    if (pendingSeek) {
      // After a jump from 10 to 50 the embed may still report 10 for a while. Such positions are
      // dropped until one lies within 49 to 51, or three seconds have passed, so the clock doesn't
      // jump back.
      const hasLanded = Math.abs(reported - pendingSeek.target) <= SEEK_LANDS_WITHIN
      if (!hasLanded && Date.now() - pendingSeek.startedAt < SEEK_PATIENCE_MS) return
      pendingSeek = undefined
    }
    time.set(Math.max(0, Math.min(reported - span.trimStart, maxTime())))
    // The embed knows nothing of the span's end, so the poll has to stop it there.
    if (status.isPlaying && time.get() >= maxTime()) embed.pause()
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
    embed.seek(span.trimStart)
    enter('warming', WARM_UP_MS, endWarmUp)
    embed.setMuted(true)
    embed.play()
  })
  on('playing', () => {
    if (phase === 'idle') report({ isPlaying: true })
    if (phase !== 'warming') return
    // Must come before `endWarmUp`, whose pause would otherwise be reported as the user's.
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

  function play(): void {
    // Leaves the settling phase at once, so that the events of this press are reported.
    enter('idle')
    if (time.get() >= maxTime()) seek(0)
    embed.play()
  }

  function pause(): void {
    enter('idle')
    embed.pause()
  }

  return {
    seek,
    play,
    pause,
    togglePlayPause: () => (status.isPlaying ? pause() : play()),
    getCurrentTime: time.get,
    subscribeTime: time.subscribe,
    // A moved end needs no seek, as `maxTime` reads the span afresh. Before the embed is ready, a
    // new start waits for the seek in `endWarmUp`.
    setSpan(next: PreviewSpan): void {
      const hasNewStart = next.trimStart !== span.trimStart
      span = next
      if (hasNewStart && status.isReady) seek(0)
    },
    // `Embed` offers no way to remove a listener, so the flag silences them. Going idle also
    // cancels a warm-up that would start the poll again.
    stop(): void {
      isStopped = true
      enter('idle')
      clearInterval(poller)
    },
  }
}
