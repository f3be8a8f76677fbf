export type SpokenLine = {
  text: string
  /** When its first word begins. */
  startMs: number
  voice?: 'awb' | 'kal' | 'rms' | 'slt'
}

const TRIM_START = 'silenceremove=start_periods=1:start_threshold=-42dB'

/** A source for ffmpeg's `lavfi` input, in which its own voices read these lines. */
export function speechSource(lines: SpokenLine[]): string {
  const voices = lines.map(
    ({ text, startMs, voice = 'slt' }, index) =>
      `flite=text='${text}':voice=${voice},${TRIM_START},adelay=${startMs}[line${index}]`,
  )
  const all = lines.map((_, index) => `[line${index}]`).join('')
  return [...voices, `${all}amix=inputs=${lines.length}:normalize=0`].join(';')
}
