/*
 * Probes a media file with ffprobe and adds facts that are read from the file itself. probeMedia
 * parses the report first and refuses formats that point to other files, then lays container facts
 * and frame facts over it. Both helpers return only what they add or correct. Every ffprobe run
 * passes through one shared queue.
 */
import { FfprobeFailedError } from '../processes/ffmpeg-errors.ts'
import { runProcess } from '../processes/run-process.ts'
import { stderrTail } from '../processes/stderr-tail.ts'
import { createTurns } from '../processes/turns.ts'
import type { ToolPaths } from '../resolve-binaries.ts'
import { parseFfprobeOutput } from './ffprobe-output.ts'
import type { MediaProbe } from './ffprobe-output.ts'
import {
  areSelfContained,
  firstPacketsArgs,
  keyframesOfPackets,
  keyframesOfTable,
} from './keyframe-check.ts'
import { readMp4Edits } from './mp4-edits.ts'
import { hasEqualTimes, readMp4Frames } from './mp4-frames.ts'
import { hasWebmDocType } from './webm-doc-type.ts'

export type ProbeRequest = {
  path: string
  binaries: Pick<ToolPaths, 'ffprobe'>
  /**
   * Stops ffprobe runs; the direct reads of the file do not receive it.
   */
  signal?: AbortSignal
}

/** Whoever made such a file would choose which other files of this computer go into the video. */
const LISTS_OF_OTHER_FILES = ['hls', 'dash', 'concat', 'imf']

/** Each takes 50 MiB of memory, and people add hundreds of files at once. */
const takeTurn = createTurns(4)

const runFfprobe = async (args: string[], { binaries, signal }: ProbeRequest): Promise<string> => {
  // Handed over as a function, so that the process starts when its turn comes and not before.
  const probeNow = () => runProcess({ command: binaries.ffprobe, args, signal })
  const { exitCode, stdout, stderr } = await takeTurn(probeNow, signal)
  // An ffprobe that was ended by a signal has the status null and fails here too.
  if (exitCode !== 0) throw new FfprobeFailedError(exitCode, stderrTail(stderr))
  return stdout
}

const containerFactsOf = async (
  { container }: MediaProbe,
  path: string,
): Promise<Partial<MediaProbe>> => {
  if (container === 'mp4' || container === 'mov') return { edits: await readMp4Edits(path) }
  return container === 'webm' && !(await hasWebmDocType(path)) ? { container: 'matroska' } : {}
}

/** What only the frames themselves tell, without reading a long file whole. */
const frameFactsOf = async (
  { container, video }: MediaProbe,
  request: ProbeRequest,
): Promise<Partial<MediaProbe>> => {
  // The keyframe and time checks are for H.264 alone; other videos add nothing.
  if (video?.codec !== 'h264' || container === 'other') return {}
  const { path } = request
  // Undefined also for an MP4 without an H.264 track or with tables that could not be read. The
  // keyframes then come from the first packets that ffprobe lists.
  const table = container === 'matroska' ? undefined : await readMp4Frames(path)
  const keyframes = table
    ? keyframesOfTable(table.frames)
    : keyframesOfPackets(await runFfprobe(firstPacketsArgs(path), request))
  // A false condition spreads to nothing, so a flag is either true or absent. The video is
  // repeated in full because probeMedia merges only the top level, where this object replaces the
  // earlier one.
  return {
    ...(table?.isCutOff && { isCutOff: true }),
    video: {
      ...video,
      ...(table && hasEqualTimes(table.frames) && { hasEqualTimes: true }),
      ...(!(await areSelfContained(path, keyframes)) && { hasOpenKeyframes: true }),
    },
  }
}

export const probeMedia = async (request: ProbeRequest): Promise<MediaProbe> => {
  const { path } = request
  const args = ['-v', 'error', '-print_format', 'json', '-show_streams', '-show_format', path]
  const probe = parseFfprobeOutput(await runFfprobe(args, request))
  // The format name can hold several names with commas between them, and one match is enough. The
  // status is 0 because ffprobe itself succeeded.
  if (probe.formatName.split(',').some((name) => LISTS_OF_OTHER_FILES.includes(name))) {
    throw new FfprobeFailedError(0, `${path} only lists other files`)
  }
  // Later parts win: a container corrected to matroska replaces the one that ffprobe reported.
  return {
    ...probe,
    ...(await containerFactsOf(probe, path)),
    ...(await frameFactsOf(probe, request)),
  }
}
