import { UNTRUSTED_INPUT } from '../media/media-tools.ts'
import type { Film, FilmCut } from './film.ts'

const AUDIO_RATE = 48_000

/** The arguments by which ffmpeg makes an MP4 of a film; `files` holds one file for each cut. */
export function filmCommandOf(film: Film, fps: number, files: string[]): string[] {
  const inputs = film.cuts.flatMap(({ start, length, speed }, index) => {
    const stretch = ['-ss', String(start), '-t', String(length * speed)]
    return [...stretch, ...UNTRUSTED_INPUT, '-i', files[index]!]
  })
  const chains = film.cuts.flatMap((cut, index) => [
    pictureOf(film, cut, index, fps),
    soundOf(cut, index),
  ])
  const joined = film.cuts.map((_, index) => `[v${index}][a${index}]`).join('')
  const graph = [...chains, `${joined}concat=n=${film.cuts.length}:v=1:a=1[v][a]`].join(';')
  const video = ['-c:v', 'libx264', '-preset', 'veryfast', '-pix_fmt', 'yuv420p']
  const output = ['-c:a', 'aac', '-movflags', '+faststart', '-f', 'mp4']
  return [...inputs, '-filter_complex', graph, '-map', '[v]', '-map', '[a]', ...video, ...output]
}

/** The cropped picture on a black frame, for exactly the length of the cut. */
function pictureOf({ width, height }: Film, cut: FilmCut, index: number, fps: number): string {
  const { box, crop, speed, length } = cut
  const shown = { width: 1 - crop.left - crop.right, height: 1 - crop.top - crop.bottom }
  const frame = `${even(width)}x${even(height)}`
  const source = [
    `[${index}:v]crop=iw*${shown.width}:ih*${shown.height}:iw*${crop.left}:ih*${crop.top}`,
    `scale=${even(box.width)}:${even(box.height)}`,
    `setpts=(PTS-STARTPTS)/${speed}`,
    `fps=${fps}[s${index}]`,
  ].join(',')
  const place = `${box.x - box.width / 2}:${box.y - box.height / 2}`
  return [
    source,
    `color=black:s=${frame}:r=${fps}:d=${length}[b${index}]`,
    `[b${index}][s${index}]overlay=${place}:eof_action=repeat,setsar=1[v${index}]`,
  ].join(';')
}

function soundOf({ hasSound, length, speed }: FilmCut, index: number): string {
  const format = `aformat=sample_rates=${AUDIO_RATE}:channel_layouts=stereo`
  const source = hasSound
    ? `[${index}:a]asetpts=PTS-STARTPTS,atempo=${Math.min(Math.max(speed, 0.5), 100)}`
    : `anullsrc=r=${AUDIO_RATE}`
  return `${source},${format},apad,atrim=duration=${length}[a${index}]`
}

const even = (value: number): number => Math.max(2, Math.round(value / 2) * 2)
