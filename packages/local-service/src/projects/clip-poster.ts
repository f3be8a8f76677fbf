import { resolve } from 'node:path'

import { type Footage, STILL_OUTPUT } from '../drawing/footage.ts'
import { prepareLettering } from '../drawing/lettering.ts'
import type { Script } from '../drawing/script.ts'
import type { FramedShot } from '../faces/framing.ts'
import type { LetterPlaces } from '../faces/letter-places.ts'
import { type MediaTools, UNTRUSTED_INPUT } from '../media/media-tools.ts'
import type { SpokenWord } from '../media/speech.ts'
import { inWorkFolder } from '../media/work-folder.ts'
import { type Cut, DISPLAY_SIZES } from './clip-document.ts'

type Opening = {
  source: string
  cut: Cut
  /** Of the whole clip, in their order. */
  shots: FramedShot[]
  words: SpokenWord[]
  places: LetterPlaces
}

/** Early enough for the headline, late enough for the first words. */
const POSTER_AFTER_MS = 700

export const drawnPosterOf = (
  script: Script,
  { title, startMs, aspect, style = 'clip' }: Cut,
  places: LetterPlaces,
): Footage => ({
  script,
  width: DISPLAY_SIZES[aspect].width / 2,
  height: DISPLAY_SIZES[aspect].height / 2,
  atMs: startMs + POSTER_AFTER_MS,
  edit: { style, headline: title, places },
})

/** The other camera may still be seen for a moment after somebody has begun to speak. */
const GLIMPSE_MS = 500

function openingOf({ startMs, endMs }: Cut, shots: FramedShot[]) {
  const shown = shots.map((shot) => {
    const fromMs = Math.max(startMs, shot.startMs)
    return { shot, fromMs, shownMs: Math.min(endMs, shot.endMs) - fromMs }
  })
  const { shot, fromMs, shownMs } = shown.find((each) => each.shownMs >= GLIMPSE_MS) ?? shown[0]!
  const atMs = Math.max(fromMs, startMs + Math.min(POSTER_AFTER_MS, shownMs / 2))
  return { shot, atMs: Math.round(Math.min(atMs, fromMs + shownMs / 2)) }
}

/** The opening of a clip of a real video: its cells, its headline and its caption. */
export const filmPoster = (
  { source, cut, shots, words, places }: Opening,
  file: string,
  tools: MediaTools,
): Promise<void> =>
  inWorkFolder(async (folder) => {
    const { shot, atMs } = openingOf(cut, shots)
    const display = DISPLAY_SIZES[cut.aspect]
    const headline = { text: cut.title, endMs: cut.endMs }
    const letters = { style: cut.style ?? 'clip', display, headline, words, places }
    const lettering = await prepareLettering(letters, folder)
    const { backdrop, cells } = shot
    const layers = backdrop ? [backdrop, ...cells] : cells
    const pictures = layers.map(({ box, region: [x, y, wide, tall] }, index) => {
      const size = `${Math.round(box[2] / 4) * 2}:${Math.round(box[3] / 4) * 2}`
      const blur = index === 0 && backdrop ? `,gblur=${backdrop.blur / 2}` : ''
      return `[0:v]crop=iw*${wide}:ih*${tall}:iw*${x}:ih*${y},scale=${size}:out_color_matrix=bt601:out_range=pc,setsar=1${blur}[c${index}];`
    })
    const names = layers.map((_, index) => `[c${index}]`).join('')
    const stack = layers.length > 1 ? `vstack=${layers.length}` : 'null'
    const [left, top] = cells[0]!.box
    const arranged = backdrop ? `overlay=${Math.round(left / 2)}:${Math.round(top / 2)}` : stack
    const graph = `${pictures.join('')}${names}${arranged},settb=1/1000,setpts=${atMs},${lettering}`
    const input = ['-ss', String(atMs / 1_000), ...UNTRUSTED_INPUT, '-i', resolve(source)]
    const output = ['-fps_mode', 'passthrough', ...STILL_OUTPUT, resolve(file)]
    await tools.convert([...input, '-filter_complex', graph, ...output], folder)
  })
