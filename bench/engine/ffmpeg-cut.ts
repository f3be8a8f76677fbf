/*
 * Has ffmpeg decode the first frames of a file, draw a title and timed words over them, encode
 * them with libx264 and discard the result, so no disk slows it. The promise rejects if ffmpeg
 * fails.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** A title, and then words that are shown for half a second each. */
export type FfmpegCut = { name: string; frames: number; texts: string[] }

const LETTERS = 'fontsize=72:fontcolor=white:borderw=6:x=(w-text_w)/2'

/**
 * The word at index 2 shows from 1 to 1.5 s. Without texts the list is empty, and ffmpeg's null
 * filter passes the pictures through unchanged.
 */
const filterOf = ([title, ...words]: readonly string[]): string =>
  [
    ...(title ? [`drawtext=text=${title}:${LETTERS}:y=h/5`] : []),
    ...words.map(
      (word, index) =>
        `drawtext=text=${word}:${LETTERS}:y=h*4/5:enable='between(t,${index / 2},${(index + 1) / 2})'`,
    ),
  ].join(',') || 'null'

export const cutWithFfmpeg = async (path: string, { frames, texts }: FfmpegCut): Promise<void> => {
  const picture = ['-an', '-frames:v', String(frames), '-vf', filterOf(texts)]
  const encoder = ['-c:v', 'libx264', '-preset', 'veryfast', '-pix_fmt', 'yuv420p']
  const output = ['-f', 'mp4', '-movflags', 'frag_keyframe+empty_moov', '-y', '/dev/null']
  await promisify(execFile)('ffmpeg', [
    '-v',
    'error',
    '-i',
    path,
    ...picture,
    ...encoder,
    ...output,
  ])
}
