/** Levels are in decibels of full scale. */
export type LevelSample = { atMs: number; rmsDb: number; peakDb: number }

export type AudioVerdict = 'silent' | 'quiet' | 'clipping' | 'noisy' | 'good'

/**
 * The floor for each level here, since true silence would be minus infinity.
 */
export const SILENCE_DB = -100
/** Above this, somebody is probably speaking. */
export const VOICE_DB = -50

const LEVEL_INTERVAL_MS = 50
const ANALYSED_SAMPLES = 2048

/**
 * Full scale, 1, gives 0 dB and half of it about -6 dB. Zero has no finite logarithm, so it maps
 * to the floor.
 */
const amplitudeToDb = (amplitude: number): number =>
  amplitude > 0 ? Math.max(SILENCE_DB, 20 * Math.log10(amplitude)) : SILENCE_DB

function levelPercentile(levels: readonly number[], fraction: number): number {
  const sorted = levels.toSorted((a, b) => a - b)
  // Of 21 levels, the fraction 0.1 picks index 2, the third quietest. An empty list finds nothing
  // and falls back to silence.
  return sorted[Math.round(fraction * (sorted.length - 1))] ?? SILENCE_DB
}

/**
 * The quiet tenth stands for the room and the loud tenth for the voice, so a single knock moves
 * the peak but hardly the other two.
 */
export function levelStats(samples: readonly LevelSample[]) {
  const levels = samples.map(({ rmsDb }) => rmsDb)
  return {
    floorDb: levelPercentile(levels, 0.1),
    speechDb: levelPercentile(levels, 0.9),
    peakDb: samples.reduce((highest, { peakDb }) => Math.max(highest, peakDb), SILENCE_DB),
  }
}

export function audioVerdict(samples: readonly LevelSample[]): AudioVerdict {
  const { floorDb, speechDb, peakDb } = levelStats(samples)
  // Silence is tested before clipping, so one loud bang in an otherwise silent recording still
  // counts as silent.
  if (speechDb < -60) return 'silent'
  if (peakDb > -1) return 'clipping'
  if (speechDb < -38) return 'quiet'
  // A floor of -40 with speech at -30 is noisy, as the voice stands out by just 10 dB. With a
  // floor of -50 the same speech is good.
  return floorDb > -45 && speechDb - floorDb < 12 ? 'noisy' : 'good'
}

/** Measures the stream's sound twenty times a second. Returns how to stop. */
export function listenToLevel(
  stream: MediaStream,
  onSample: (sample: LevelSample) => void,
): () => void {
  // Without a sound track onSample is never called, and the returned function has nothing to stop.
  if (stream.getAudioTracks().length === 0) return () => {}
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, { fftSize: ANALYSED_SAMPLES })
  context.createMediaStreamSource(stream).connect(analyser)
  // One buffer as long as the analyser's window is refilled at each tick, so no memory is
  // allocated per measurement.
  const wave = new Float32Array(ANALYSED_SAMPLES)
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(wave)
    let energy = 0
    let peak = 0
    for (const value of wave) {
      energy += value * value
      peak = Math.max(peak, Math.abs(value))
    }
    const rmsDb = amplitudeToDb(Math.sqrt(energy / wave.length))
    onSample({ atMs: performance.now(), rmsDb, peakDb: amplitudeToDb(peak) })
  }, LEVEL_INTERVAL_MS)
  return () => {
    clearInterval(timer)
    void context.close()
  }
}
