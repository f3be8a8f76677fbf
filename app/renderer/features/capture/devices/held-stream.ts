import { stopTracks } from './streams.ts'

/** A stream with one owner. What arrives after the owner let go is stopped at once. */
export function createHeldStream(onChange: (stream: MediaStream | undefined) => void) {
  let held: MediaStream | undefined
  let releases = 0

  function hold(stream: MediaStream | undefined): void {
    held = stream
    onChange(stream)
  }

  return {
    get: () => held,
    /** False when the owner let go meanwhile. Of two overlapping calls the first arrival stays. */
    async acquire(open: () => Promise<MediaStream>): Promise<boolean> {
      const releasesBefore = releases
      const stream = await open().catch((error: unknown) => {
        if (releases === releasesBefore) throw error
      })
      const isWanted = releases === releasesBefore
      if (stream && isWanted && !held) hold(stream)
      else if (stream) stopTracks(stream)
      return isWanted
    },
    release(): void {
      releases++
      stopTracks(held)
      hold(undefined)
    },
  }
}
