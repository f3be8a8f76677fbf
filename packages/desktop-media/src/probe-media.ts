import { FfprobeFailedError } from './ffmpeg-errors.ts'
import { parseFfprobeOutput } from './ffprobe-output.ts'
import type { MediaProbe } from './ffprobe-output.ts'
import { readMp4Edits } from './mp4-edits.ts'
import type { ToolPaths } from './resolve-binaries.ts'
import { runProcess } from './run-process.ts'
import { stderrTail } from './stderr-tail.ts'

export type ProbeRequest = {
  path: string
  binaries: Pick<ToolPaths, 'ffprobe'>
  signal?: AbortSignal
}

export const probeMedia = async ({ path, binaries, signal }: ProbeRequest): Promise<MediaProbe> => {
  const { exitCode, stdout, stderr } = await runProcess({
    command: binaries.ffprobe,
    args: ['-v', 'error', '-print_format', 'json', '-show_streams', '-show_format', path],
    signal,
  })
  if (exitCode !== 0) throw new FfprobeFailedError(exitCode, stderrTail(stderr))
  const probe = parseFfprobeOutput(stdout)
  const hasEdits = probe.container === 'mp4' || probe.container === 'mov'
  return hasEdits ? { ...probe, edits: await readMp4Edits(path) } : probe
}
