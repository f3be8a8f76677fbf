import type { Composition, MediaKind, TimelineItem } from '@kavrix/editor-document'
import { project } from '@kavrix/editor-document/testing'

import { loadLottieAsset } from '../../lottie/index.ts'
import { fill, lottieOf, square, still } from '../../lottie/testing/index.ts'
import { createMediaOpener, type OpenedMedia } from '../../opening/index.ts'

/** 160 x 90 on black. */
export const smallProject = (
  rows: Record<string, TimelineItem[]>,
  fields: Partial<Composition> = {},
): Composition =>
  project(rows, { display: { width: 160, height: 90, backgroundColor: '#000000' }, ...fields })

/** An entry of a media map. */
export async function openFile(
  id: string,
  kind: MediaKind,
  url: string,
): Promise<[string, OpenedMedia]> {
  const { openMediaAsset } = createMediaOpener({ loadLottieAsset })
  return [id, await openMediaAsset({ id, kind, source: { type: 'url', url } }, { url })]
}

type Painter = (context: OffscreenCanvasRenderingContext2D) => void

export async function openCanvas(id: string, width: number, height: number, paint: Painter) {
  const canvas = new OffscreenCanvas(width, height)
  paint(canvas.getContext('2d')!)
  return openFile(id, 'image', URL.createObjectURL(await canvas.convertToBlob()))
}

/** Red and green above, blue and yellow below: no turn or mirror leaves it the same. */
export const paintQuarters: Painter = (context) => {
  const [width, height] = [context.canvas.width / 2, context.canvas.height / 2]
  for (const [index, colour] of ['#f00', '#0f0', '#00f', '#ff0'].entries()) {
    context.fillStyle = colour
    context.fillRect((index % 2) * width, (index >> 1) * height, width, height)
  }
}

/** An animation that is one colour all over, given as fractions. */
export function openSquareLottie(id: string, colour: number[]) {
  const json = JSON.stringify(lottieOf([square('Square', fill(still(colour)))]))
  return openFile(id, 'lottie', URL.createObjectURL(new Blob([json])))
}
