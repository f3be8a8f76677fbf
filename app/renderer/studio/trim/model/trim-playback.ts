import type { TrimSession } from './trim-session.ts'

const POLL_MS = 200

/** Stands in for the video element; times are seconds of the media. */
export type PreviewPlayer = {
  seek: (seconds: number) => void
  play: () => void
  pause: () => void
  getCurrentTime: () => number
}

function follow({ state, update }: TrimSession, mediaTime: number): void {
  const { trimStart, trimEnd } = state()
  if (mediaTime >= trimEnd) update({ previewTime: trimEnd - trimStart, isPlaying: false })
  else update({ previewTime: Math.max(0, mediaTime - trimStart) })
}

/** Plays the trim from its playhead. Returns the way to stop. */
export function playInPlayer(session: TrimSession, player: PreviewPlayer): () => void {
  player.seek(session.state().trimStart + session.state().previewTime)
  player.play()
  const timer = setInterval(() => follow(session, player.getCurrentTime()), POLL_MS)
  return () => {
    clearInterval(timer)
    player.pause()
  }
}

export function playInVideo(session: TrimSession, video: HTMLVideoElement): () => void {
  // The last frame begins before the media's end, so no frame reaches a trim that ends there.
  const end = () => follow(session, Infinity)
  video.addEventListener('ended', end)
  video.currentTime = session.state().trimStart + session.state().previewTime
  video.play().catch(() => {})
  let callback = video.requestVideoFrameCallback(function present(_now, { mediaTime }) {
    callback = video.requestVideoFrameCallback(present)
    if (!video.seeking) follow(session, mediaTime)
  })
  return () => {
    video.removeEventListener('ended', end)
    video.cancelVideoFrameCallback(callback)
    video.pause()
  }
}
