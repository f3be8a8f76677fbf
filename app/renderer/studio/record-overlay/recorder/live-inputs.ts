/*
 * Holds at most one open stream for each input name and ties everything that depends on it to that
 * stream's lifetime. use() drops the former stream, registers the new one, feeds its sound to the
 * mix and its picture to the video element; drop() undoes all of this. The mix is created on first
 * need and outlives the single inputs until close().
 */
import { type HiddenVideoPair, stopTracks } from '../../../features/capture/index.ts'
import type { SourceName } from '../geometry/index.ts'
import { type AudioMix, createAudioMix } from './audio-mix.ts'

export type InputName = SourceName | 'microphone'

function hasPicture(video: HTMLVideoElement, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    video.addEventListener('loadeddata', () => resolve(), { once: true, signal })
    // Without this, use() would wait forever for a stream that is dropped before its first
    // picture.
    signal.addEventListener('abort', () => resolve())
  })
}

/** The open streams, each wired to its video element and into the mix. */
export function createLiveInputs(videos: HiddenVideoPair, onEnded: (name: InputName) => void) {
  const open = new Map<InputName, { stream: MediaStream; inUse: AbortController }>()
  let mix: AudioMix | undefined
  let isMicrophoneHeard = true
  let isClosed = false

  function startedMix(): AudioMix {
    if (mix) return mix
    mix = createAudioMix()
    // The microphone may have been muted before there was a mix; that choice is applied now.
    mix.setMicrophoneHeard(isMicrophoneHeard)
    return mix
  }

  function drop(name: InputName): void {
    const input = open.get(name)
    open.delete(name)
    // Removes the `ended` listener and releases a use() still waiting for a picture, which then
    // returns false.
    input?.inUse.abort()
    stopTracks(input?.stream)
    if (name !== 'webcam') mix?.setInput(name, [])
    if (name !== 'microphone') videos[name].srcObject = null
  }

  /** Replaces the input, and completes once it shows a picture. False when it was gone before. */
  async function use(name: InputName, stream: MediaStream): Promise<boolean> {
    // A device may open only after close(); its stream is stopped here, or the device would stay
    // on.
    if (isClosed) {
      stopTracks(stream)
      return false
    }
    drop(name)
    const inUse = new AbortController()
    const { signal } = inUse
    open.set(name, { stream, inUse })
    const [track] = name === 'microphone' ? stream.getAudioTracks() : stream.getVideoTracks()
    track?.addEventListener('ended', () => onEnded(name), { signal })
    if (name !== 'webcam' && stream.getAudioTracks().length > 0) {
      startedMix().setInput(name, stream.getAudioTracks())
    }
    if (name !== 'microphone') {
      videos[name].srcObject = stream
      videos[name].play().catch(() => {})
      await hasPicture(videos[name], signal)
    }
    return !signal.aborted
  }

  return {
    use,
    drop,
    has: (name: InputName) => open.has(name),
    deviceIdOf: (name: InputName) => open.get(name)?.stream.getTracks()[0]?.getSettings().deviceId,
    /** Never empty: a running recorder takes no new track, and a microphone may come later. */
    soundTracks: () => startedMix().tracks,
    isMicrophoneHeard: () => isMicrophoneHeard,
    setMicrophoneHeard(isHeard: boolean): void {
      isMicrophoneHeard = isHeard
      mix?.setMicrophoneHeard(isHeard)
    },
    close(): void {
      isClosed = true
      // A Map allows entries to be deleted while its keys are being walked.
      for (const name of open.keys()) drop(name)
      mix?.close()
    },
  }
}
