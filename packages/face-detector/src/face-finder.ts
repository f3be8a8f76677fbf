import type { Config, Human } from '@vladmandic/human'

import type { FoundFace, Pixels } from './face.ts'

export type FaceFinder = (pixels: Pixels) => Promise<FoundFace[]>

export type ModelDescription = { weightsManifest: { weights: unknown[] }[] }

type Equipment = {
  Library: typeof Human
  /** The folder of the WebAssembly files, or the address of each by its name. */
  runtime: string | Record<string, string>
  description: ModelDescription
  weights: ArrayBuffer
}

const MIN_CONFIDENCE = 0.6
const MOST_FACES = 10
const MODEL_FOLDER = 'bundled://models/'
const OFF = { enabled: false }

const configOf = (runtime: Equipment['runtime']): Partial<Config> => ({
  backend: 'wasm',
  // Handed on as it is to the backend, which takes both forms.
  wasmPath: runtime as string,
  modelBasePath: MODEL_FOLDER,
  cacheModels: false,
  // Otherwise a frame like the last one is answered with the last one's faces.
  cacheSensitivity: 0,
  warmup: 'none',
  filter: OFF,
  body: OFF,
  hand: OFF,
  gesture: OFF,
  face: {
    enabled: true,
    // The library's own scale leaves room for a mesh: boxes would be 1.4 times too large.
    detector: { scale: 1, rotation: false, maxDetected: MOST_FACES, minConfidence: MIN_CONFIDENCE },
    mesh: OFF,
    iris: OFF,
    emotion: OFF,
    description: OFF,
  },
})

/** Loads the model into the thread that calls it; it asks nothing of the network. */
export async function loadFaceFinder(equipment: Equipment): Promise<FaceFinder> {
  const { Library, runtime, description, weights } = equipment
  const human = new Library(configOf(runtime))
  const weightSpecs = description.weightsManifest.flatMap((group) => group.weights)
  const handler = { load: async () => ({ ...description, weightSpecs, weightData: weights }) }
  human.tf.io.registerLoadRouter((url: string) => (url.startsWith(MODEL_FOLDER) ? handler : null))
  await human.load()
  // The library only prints what goes wrong while it loads.
  if (human.tf.getBackend() !== 'wasm' || !human.models.loaded().includes('blazeface')) {
    throw new Error('The face detector could not be loaded')
  }

  return async (pixels) => {
    const picture = human.tf.tensor4d(coloursOf(pixels), [1, pixels.height, pixels.width, 3])
    try {
      const { face, error } = await human.detect(picture)
      if (error) throw new Error(error)
      return face.map(({ boxRaw: [x, y, width, height], boxScore }) => ({
        x,
        y,
        width,
        height,
        confidence: boxScore,
      }))
    } finally {
      picture.dispose()
    }
  }
}

function coloursOf({ data, width, height }: Pixels): Float32Array {
  const colours = new Float32Array(width * height * 3)
  for (let from = 0, to = 0; to < colours.length; from += 4, to += 3) {
    colours[to] = data[from]!
    colours[to + 1] = data[from + 1]!
    colours[to + 2] = data[from + 2]!
  }
  return colours
}
