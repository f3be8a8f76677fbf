/** How much of a take one level stands for. */
export const LEVEL_SECONDS = 0.05

const SAMPLE_COUNT = 2048
/** Speech seldom comes near full scale. */
const LEVEL_GAIN = 1.6

/** Hands on levels from 0 to 1 until the returned function is called. */
export function sampleLevels(
  stream: MediaStream,
  onLevels: (levels: number[]) => void,
): () => void {
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, { fftSize: SAMPLE_COUNT })
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(SAMPLE_COUNT)
  const startedAt = performance.now()
  let count = 0
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(samples)
    const peak = samples.reduce((largest, sample) => Math.max(largest, Math.abs(sample)), 0)
    // A busy page skips turns of the timer; the wave must still end at the playhead.
    const due = Math.round((performance.now() - startedAt) / 1000 / LEVEL_SECONDS)
    onLevels(Array.from({ length: due - count }, () => Math.min(1, peak * LEVEL_GAIN)))
    count = due
  }, LEVEL_SECONDS * 1000)
  return () => {
    clearInterval(timer)
    void context.close()
  }
}
