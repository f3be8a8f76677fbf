import type { SeenVideos } from '../faces/seen-videos.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { filmMsOf, type Pace } from './pace.ts'

type Collaborators = { transcripts: Transcripts; seenVideos: SeenVideos; pace: Pace }

type Watch = {
  signal: AbortSignal
  /** Told how long it will still take until all is heard and seen, which goes on after this has ended. */
  onProgress: (remainingMs: number) => void
}

/** Hears what is said in films, one after the other, and has their faces looked for meanwhile. */
export const createPreparing =
  ({ transcripts, seenVideos, pace }: Collaborators, now: () => number) =>
  async (sources: StoredMedia[], { signal, onProgress }: Watch): Promise<HeardVideo[]> => {
    const startedAt = now()
    const remaining = { hearing: 0, seeing: 0 }
    /** What is known already takes no time, and tells nothing about any. */
    let isNew = false
    const watch = (sense: keyof typeof remaining, at: number): ((remainingMs: number) => void) => {
      const beganAt = now()
      const laterMs = pace.timeFor('preparing', filmMsOf(sources.slice(at + 1)))
      let first: { at: number; share: number } | undefined
      return (toldMs) => {
        const goneMs = now() - beganAt
        const share = toldMs > 0 ? goneMs / (goneMs + toldMs) : 1
        first ??= { at: now(), share }
        // Models are loaded before the first report, and never again.
        const ownMs =
          share > first.share
            ? ((now() - first.at) * (1 - share)) / (share - first.share)
            : pace.timeFor('preparing', filmMsOf([sources[at]!])) * (1 - share)
        isNew = true
        remaining[sense] = ownMs + laterMs
        onProgress(Math.max(remaining.hearing, remaining.seeing))
      }
    }
    const see = async (): Promise<void> => {
      for (const [index, source] of sources.entries()) {
        if (source.script) continue
        await seenVideos.of(source, watch('seeing', index))
      }
      remaining.seeing = 0
    }
    const videos: HeardVideo[] = []
    // Who needs the faces hears of a failure.
    const seen = see().catch(() => undefined)
    for (const [index, source] of sources.entries()) {
      const hearing = await transcripts.complete(source, signal, watch('hearing', index))
      videos.push({ source, hearing })
    }
    remaining.hearing = 0
    onProgress(remaining.seeing)
    void seen.then(() => {
      if (isNew) pace.learn('preparing', filmMsOf(sources), now() - startedAt)
    })
    return videos
  }
