import type { LutId } from '@kavrix/engine/catalogue'
import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'

import { fetchMediaBlob } from '../../../media-files.ts'
import { lutUrlOf } from './lut-choices.ts'

const SIZE = 160
/** A table is 8 x 8 tiles of 64 x 64 texels: blue picks the tile, red the column, green the row. */
const TABLE_SIZE = 512

/** Sky, greens, skin, white and near black: what a look changes most. Drawn on 100 x 100. */
const SCENE: [colour: string, path: string][] = [
  ['#fff3c4', 'M70 22a9 9 0 1 0 18 0a9 9 0 1 0-18 0'],
  ['#7f93b5', 'M0 58 16 38l14 14 20-10 24 16 14-12 12 10v44H0z'],
  ['#5d9b5a', 'M0 70q24-14 52-4t48-4v38H0z'],
  ['#35683f', 'M0 84q40-14 100-2v18H0z'],
  ['#2e211c', 'M26 48q0-24 19-24t19 24q2 14-3 22H29q-5-8-3-22'],
  ['#c98b66', 'M39 58h12v18H39z'],
  ['#e3a983', 'M32 47q9-3 15-12q4 8 11 12q0 19-13 19T32 47'],
  ['#d2483c', 'M16 100q0-24 22-27q7 8 14 0q22 3 22 27z'],
]

function drawScene(): ImageData {
  const context = new OffscreenCanvas(SIZE, SIZE).getContext('2d', { willReadFrequently: true })!
  context.scale(SIZE / 100, SIZE / 100)
  const sky = context.createLinearGradient(0, 0, 0, 65)
  sky.addColorStop(0, '#5b9bd8')
  sky.addColorStop(1, '#f1e4d0')
  context.fillStyle = sky
  context.fillRect(0, 0, 100, 100)
  for (const [colour, path] of SCENE) {
    context.fillStyle = colour
    // oxlint-disable-next-line unicorn/no-array-fill-with-reference-type -- this is no array
    context.fill(new Path2D(path))
  }
  return context.getImageData(0, 0, SIZE, SIZE)
}

async function readTable(lut: LutId): Promise<Uint8ClampedArray> {
  const picture = await createImageBitmap(await fetchMediaBlob(lutUrlOf(lut)))
  const canvas = new OffscreenCanvas(TABLE_SIZE, TABLE_SIZE)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(picture, 0, 0, TABLE_SIZE, TABLE_SIZE)
  picture.close()
  return context.getImageData(0, 0, TABLE_SIZE, TABLE_SIZE).data
}

async function stillOf(lut: LutId): Promise<ImageData> {
  const still = drawScene()
  if (lut === 'NONE') return still
  const table = await readTable(lut)
  const { data } = still
  for (let at = 0; at < data.length; at += 4) {
    const blue = data[at + 2]! >> 2
    const row = (blue >> 3) * 64 + (data[at + 1]! >> 2)
    const texel = (row * TABLE_SIZE + (blue % 8) * 64 + (data[at]! >> 2)) * 4
    data.set(table.subarray(texel, texel + 3), at)
  }
  return still
}

/** A small scene seen through a look-up table; empty when the table cannot be read. */
export function LutStill({ lut }: { lut: LutId }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const { data: still } = useQuery({
    queryKey: ['lut-still', lut],
    queryFn: () => stillOf(lut),
    staleTime: Infinity,
  })
  useEffect(() => {
    if (still) canvas.current?.getContext('2d')?.putImageData(still, 0, 0)
  }, [still])
  return <canvas ref={canvas} aria-hidden width={SIZE} height={SIZE} />
}
