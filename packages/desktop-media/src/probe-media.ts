import { FfprobeFailedError } from './ffmpeg-errors.ts'
import { parseFfprobeOutput } from './ffprobe-output.ts'
import type { MediaProbe } from './ffprobe-output.ts'
import { readMp4Edits } from './mp4-edits.ts'
import type { ToolPaths } from './resolve-binaries.ts'
import { runProcess } from './run-process.ts'
import { stderrTail } from './stderr-tail.ts'
import { createTurns } from './turns.ts'

export type ProbeRequest = {
  path: string
  binaries: Pick<ToolPaths, 'ffprobe'>
  signal?: AbortSignal
}

/** Whoever made such a file would choose which other files of this computer go into the video. */
const LISTS_OF_OTHER_FILES = ['hls', 'dash', 'concat', 'imf']

/** Each takes 50 MiB of memory, and people add hundreds of files at once. */
const takeTurn = createTurns(4)

export const probeMedia = async ({ path, binaries, signal }: ProbeRequest): Promise<MediaProbe> => {
  const args = ['-v', 'error', '-print_format', 'json', '-show_streams', '-show_format', path]
  const probeNow = () => runProcess({ command: binaries.ffprobe, args, signal })
  const { exitCode, stdout, stderr } = await takeTurn(probeNow, signal)
  if (exitCode !== 0) throw new FfprobeFailedError(exitCode, stderrTail(stderr))
  const probe = parseFfprobeOutput(stdout)
  if (probe.formatName.split(',').some((name) => LISTS_OF_OTHER_FILES.includes(name))) {
    throw new FfprobeFailedError(exitCode, `${path} only lists other files`)
  }
  const hasEdits = probe.container === 'mp4' || probe.container === 'mov'
  return hasEdits ? { ...probe, edits: await readMp4Edits(path) } : probe
}
