import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'

import { env } from 'onnxruntime-web'

// Every thread hears for itself; more threads inside one would only wait for each other.
env.wasm.numThreads = 1

/** Reads a model that lies beside the main file of an npm package. */
export const readModel = (packageName: string, file: string): Promise<Uint8Array> =>
  readFile(fileURLToPath(new URL(file, import.meta.resolve(packageName))))
