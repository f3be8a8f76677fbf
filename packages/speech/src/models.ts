import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'

import { env, InferenceSession } from 'onnxruntime-web'

// Every thread hears for itself; more threads inside one would only wait for each other.
env.wasm.numThreads = 1

/** Opens a model that lies beside the main file of an npm package. */
export async function openModel(packageName: string, file: string): Promise<InferenceSession> {
  const path = fileURLToPath(new URL(file, import.meta.resolve(packageName)))
  return InferenceSession.create(await readFile(path))
}
