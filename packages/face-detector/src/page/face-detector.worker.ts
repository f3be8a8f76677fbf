import { Human } from '@vladmandic/human'

import { answerOf } from '../detector-thread.ts'
import { type FaceFinder, loadFaceFinder, type ModelDescription } from '../face-finder.ts'
import { DETECTION_WIDTH, type FoundFace } from '../face.ts'

// The library exports no path to its models, and the bundler follows only addresses spelled out.
const DESCRIPTION = new URL(
  '../../../../node_modules/@vladmandic/human/models/blazeface.json',
  import.meta.url,
)
const WEIGHTS = new URL(
  '../../../../node_modules/@vladmandic/human/models/blazeface.bin',
  import.meta.url,
)
const RUNTIME = new URL(
  '../../../../node_modules/@tensorflow/tfjs-backend-wasm/dist/tfjs-backend-wasm-simd.wasm',
  import.meta.url,
).href

async function load(): Promise<FaceFinder> {
  const [description, weights] = await Promise.all([fetch(DESCRIPTION), fetch(WEIGHTS)])
  return loadFaceFinder({
    Library: Human,
    // The backend wants an address for every build; a page that is not isolated takes this one.
    runtime: {
      'tfjs-backend-wasm.wasm': RUNTIME,
      'tfjs-backend-wasm-simd.wasm': RUNTIME,
      'tfjs-backend-wasm-threaded-simd.wasm': RUNTIME,
    },
    description: (await description.json()) as ModelDescription,
    weights: await weights.arrayBuffer(),
  })
}

const finder = load()
const canvas = new OffscreenCanvas(1, 1)
const context = canvas.getContext('2d', { willReadFrequently: true })!

async function facesOf(frame: ImageBitmap): Promise<FoundFace[]> {
  const scale = Math.min(1, DETECTION_WIDTH / Math.max(frame.width, frame.height))
  canvas.width = Math.ceil(frame.width * scale)
  canvas.height = Math.ceil(frame.height * scale)
  context.drawImage(frame, 0, 0, canvas.width, canvas.height)
  frame.close()
  return (await finder)(context.getImageData(0, 0, canvas.width, canvas.height))
}

const answer = async (work: Promise<FoundFace[]>): Promise<void> =>
  postMessage(await answerOf(work))

addEventListener('message', ({ data }: MessageEvent<ImageBitmap>) => void answer(facesOf(data)))
void answer(finder.then(() => []))
