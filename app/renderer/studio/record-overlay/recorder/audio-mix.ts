/** Leaves room for two loud inputs at once. */
const INPUT_GAIN = 0.8

type Input = 'microphone' | 'screen'

export type AudioMix = ReturnType<typeof createAudioMix>

/** One track for the recorder, which stays the same while its inputs come and go. */
export function createAudioMix() {
  const context = new AudioContext({ sampleRate: 48_000 })
  const destination = context.createMediaStreamDestination()
  const gains = {
    microphone: new GainNode(context, { gain: INPUT_GAIN }),
    screen: new GainNode(context, { gain: INPUT_GAIN }),
  }
  const sources: Record<Input, AudioNode[]> = { microphone: [], screen: [] }
  for (const gain of Object.values(gains)) gain.connect(destination)

  return {
    tracks: destination.stream.getAudioTracks(),
    setInput(input: Input, tracks: readonly MediaStreamTrack[]): void {
      for (const source of sources[input]) source.disconnect()
      sources[input] = tracks.map((track) =>
        context.createMediaStreamSource(new MediaStream([track])),
      )
      for (const source of sources[input]) source.connect(gains[input])
    },
    setMicrophoneHeard(isHeard: boolean): void {
      gains.microphone.gain.value = isHeard ? INPUT_GAIN : 0
    },
    close(): void {
      for (const track of destination.stream.getTracks()) track.stop()
      void context.close()
    },
  }
}
