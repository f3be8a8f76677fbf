import { writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'

import { FOOTAGE_FRAME_RATE, STILL_OUTPUT } from '../drawing/footage.ts'
import { nightTrain, oldTown } from '../drawing/settings/outdoors.ts'
import { mug, plant } from '../drawing/settings/props.ts'
import { box, LOOP_SECONDS, placed, STAGE } from '../drawing/shapes.ts'
import type { MediaTools } from '../media/media-tools.ts'
import { inWorkFolder } from '../media/work-folder.ts'
import { CATS } from './cats.ts'
import { LANDSCAPES } from './landscapes.ts'
import { ground } from './scenery.ts'
import { TEXTURES } from './textures.ts'

const coffeeOnSill = (time: number): string =>
  LANDSCAPES.mistyForest(time) +
  box([380, 0, 30, 720], '#f6ead8') +
  box([1190, 0, 30, 720], '#f6ead8') +
  ground(700, '#d9a56e', '#a86f3f') +
  plant(1080, 780, 1.3, '#f6ead8', time) +
  placed(760, 810, 2.8, mug(0, 0, '#d8573c', time))

const MOTIFS = { ...LANDSCAPES, ...CATS, ...TEXTURES, oldTown, nightTrain, coffeeOnSill }

export type Motif = keyof typeof MOTIFS

/** A drawing without people: as much of the middle of its stage as fits the size. */
export type Artwork = { motif: Motif; width: number; height: number } & (
  | { form: keyof typeof STILL_FORMS }
  | { form: 'mp4' | 'gif'; seconds: number }
)

const STILL_FORMS = {
  jpg: STILL_OUTPUT,
  png: ['-c:v', 'png', '-f', 'image2', '-update', '1'],
  webp: ['-c:v', 'libwebp', '-quality', '92', '-f', 'webp'],
}
const GIF_FRAME_RATE = 12.5
const GIF_OUTPUT = [
  '-vf',
  'split[a][b];[a]palettegen[p];[b][p]paletteuse=dither=bayer',
  '-f',
  'gif',
]
const VIDEO_OUTPUT = [
  ['-vf', 'scale=out_color_matrix=bt709,format=yuv420p', '-colorspace', 'bt709'],
  ['-c:v', 'libx264', '-preset', 'superfast', '-tune', 'zerolatency', '-crf', '20', '-g', '25'],
  ['-f', 'mp4'],
].flat()

function svgOf({ motif, width, height }: Artwork, time: number): string {
  const frame = `width="${width}" height="${height}" viewBox="0 0 ${STAGE.width} ${STAGE.height}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${frame} preserveAspectRatio="xMidYMid slice">${MOTIFS[motif](time)}</svg>`
}

export const drawArtwork = (artwork: Artwork, file: string, tools: MediaTools): Promise<void> =>
  inWorkFolder(async (folder) => {
    const convert = (...args: string[]) => tools.convert(args, folder)
    if (!('seconds' in artwork)) {
      await writeFile(join(folder, 'still.svg'), svgOf(artwork, 0))
      return convert('-i', 'still.svg', ...STILL_FORMS[artwork.form], resolve(file))
    }
    const rate = artwork.form === 'gif' ? GIF_FRAME_RATE : FOOTAGE_FRAME_RATE
    for (let frame = 0; frame < LOOP_SECONDS * rate; frame++) {
      await writeFile(join(folder, `${frame}.svg`), svgOf(artwork, frame / rate))
    }
    const frames = ['-framerate', String(rate), '-i', '%d.svg']
    if (artwork.form === 'gif') return convert(...frames, ...GIF_OUTPUT, resolve(file))
    await convert(...frames, ...VIDEO_OUTPUT, 'loop.mp4')
    const again = String(artwork.seconds / LOOP_SECONDS - 1)
    const output = ['-c', 'copy', '-movflags', '+faststart', '-f', 'mp4']
    return convert('-stream_loop', again, '-i', 'loop.mp4', ...output, resolve(file))
  })
