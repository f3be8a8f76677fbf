/*
 * Turns the live microphone into a list of band levels for as long as the calling component is
 * mounted. The hook opens a stream through the session, and watchBands then reads its spectrum on
 * each animation frame and passes the levels to React state. A change of device or devicesRevision
 * tears this down and starts anew.
 */
import { useEffect, useState } from 'react'

import { stopTracks } from '../../../features/capture/index.ts'
import { accessIssueOf, useVoiceOverState, type VoiceOverSession } from '../session/index.ts'

/**
 * The decibel limits set the scale of the byte readings: -80 dB or less gives 0, and -25 dB or
 * more gives 255, which levelOf divides down to 1.
 */
const ANALYSER = { fftSize: 2048, minDecibels: -80, maxDecibels: -25, smoothingTimeConstant: 0.5 }
const LOWEST_HZ = 100
const HIGHEST_HZ = 5000

function watchBands(stream: MediaStream, bands: number, onLevels: (levels: number[]) => void) {
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, ANALYSER)
  context.createMediaStreamSource(stream).connect(analyser)
  const magnitudes = new Uint8Array(analyser.frequencyBinCount)
  const binHz = context.sampleRate / ANALYSER.fftSize
  // Edges are spaced by equal ratios, so low bands are narrower in hertz than high ones. At 48000
  // Hz a bin is about 23.4 Hz wide: edge 0 is bin 4, edge 1 (about 132 Hz) is bin 6, and edge 14
  // (5000 Hz) is bin 213.
  const edgeOf = (band: number) =>
    Math.round((LOWEST_HZ * (HIGHEST_HZ / LOWEST_HZ) ** (band / bands)) / binHz)
  // The loudest bin speaks for the band. At least one bin is taken even where both edges round to
  // the same one, since an empty range would keep that bar at 0.
  const levelOf = (band: number) =>
    Math.max(
      0,
      ...magnitudes.subarray(edgeOf(band), Math.max(edgeOf(band) + 1, edgeOf(band + 1))),
    ) / 255

  let frame = requestAnimationFrame(function read() {
    analyser.getByteFrequencyData(magnitudes)
    onLevels(Array.from({ length: bands }, (_, band) => levelOf(band)))
    frame = requestAnimationFrame(read)
  })
  // The watcher owns the stream once it is handed over, so stopping must also end its tracks or
  // the microphone would stay in use.
  return () => {
    cancelAnimationFrame(frame)
    stopTracks(stream)
    void context.close()
  }
}

/** From 0 to 1, the lowest band first. The meter has a stream of its own, apart from a take's. */
export function useMicrophoneLevels(session: VoiceOverSession, bands: number): readonly number[] {
  const deviceId = useVoiceOverState(session, (state) => state.settings.deviceId)
  const devicesRevision = useVoiceOverState(session, (state) => state.devicesRevision)
  const [levels, setLevels] = useState<readonly number[]>([])
  useEffect(() => {
    // Opening may finish after the effect was cleaned up. A late stream is then stopped at once
    // and a late error is dropped, so neither touches the state of a newer attempt.
    let isWanted = true
    let stopWatching: (() => void) | undefined
    session.openMicrophone(deviceId).then(
      (stream) => {
        if (!isWanted) return stopTracks(stream)
        session.reportAccess(undefined)
        stopWatching = watchBands(stream, bands, setLevels)
      },
      (error: unknown) => isWanted && session.reportAccess(accessIssueOf('microphone', error)),
    )
    return () => {
      isWanted = false
      stopWatching?.()
      setLevels([])
    }
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- newly granted access opens it again
  }, [session, deviceId, bands, devicesRevision])
  return levels
}
