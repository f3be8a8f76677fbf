export type FfmpegProgress = {
  /** From 0 to 1; 0 while the duration is not known. */
  fraction: number
  outTimeSeconds: number
}

/** Overwrites without asking, and prints nothing but errors and progress lines. */
export const FFMPEG_REPORTING = ['-y', '-hide_banner', '-nostats', '-progress', 'pipe:1']

const OUT_TIME_KEY = 'out_time_us='

/** Nothing for the many lines that say nothing of how far the work has come. */
export const parseFfmpegProgressLine = (
  line: string,
  durationSeconds: number | undefined,
): FfmpegProgress | undefined => {
  const text = line.trim()
  if (text === 'progress=end') return { fraction: 1, outTimeSeconds: durationSeconds ?? 0 }
  if (!text.startsWith(OUT_TIME_KEY)) return undefined
  const microseconds = Number(text.slice(OUT_TIME_KEY.length))
  if (!Number.isFinite(microseconds) || microseconds < 0) return undefined
  const outTimeSeconds = microseconds / 1_000_000
  const fraction = durationSeconds ? Math.min(Math.max(outTimeSeconds / durationSeconds, 0), 1) : 0
  return { fraction, outTimeSeconds }
}
