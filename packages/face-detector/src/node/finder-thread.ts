/*
 * Runs the face finder inside a Node worker thread. It loads the model at once, reports the result
 * with an empty list of faces or a failure, and then answers each message with the faces of its
 * pixels.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join, sep } from 'node:path'
import { parentPort } from 'node:worker_threads'

import type { Human } from '@vladmandic/human'

import { answerOf } from '../detector-thread.ts'
import { type FaceFinder, loadFaceFinder, type ModelDescription } from '../face-finder.ts'
import type { FoundFace, Pixels } from '../face.ts'

async function load(): Promise<FaceFinder> {
  const require = createRequire(import.meta.url)
  // By its name the library gives Node a build that needs native code.
  const builds = dirname(require.resolve('@vladmandic/human'))
  const library = require(join(builds, 'human.node-wasm.js')) as { Human: typeof Human }
  const model = join(builds, '../models/blazeface')
  // A Buffer may be a view into a larger shared ArrayBuffer; copying the weights gives a buffer
  // that holds exactly the file's bytes.
  return loadFaceFinder({
    Library: library.Human,
    runtime: dirname(require.resolve('@tensorflow/tfjs-backend-wasm')) + sep,
    description: JSON.parse(await readFile(`${model}.json`, 'utf8')) as ModelDescription,
    weights: new Uint8Array(await readFile(`${model}.bin`)).buffer,
  })
}

const port = parentPort!
const finder = load()
const answer = async (work: Promise<FoundFace[]>): Promise<void> =>
  port.postMessage(await answerOf(work), [])

// Frames wait on the same loading promise, and if loading failed each is answered with that
// failure.
port.on('message', (pixels: Pixels) => void answer(finder.then((find) => find(pixels))))
void answer(finder.then(() => []))
