import { createHash, randomUUID } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { copyFile, mkdir, rename } from 'node:fs/promises'
import { join } from 'node:path'

import type { MediaTools } from '../media/media-tools.ts'
import { drawFootage, type Footage } from './footage.ts'

const HERE = import.meta.dirname
const CACHE = join(HERE, '../../../../node_modules/.cache/kavrix-footage')

/** Whoever changes a drawing must see the change. */
const DRAWINGS_DIGEST = [
  ...readdirSync(HERE, { recursive: true, encoding: 'utf8' }),
  '../faces/framing.ts',
]
  .filter((name) => name.endsWith('.ts'))
  .reduce((hash, name) => hash.update(readFileSync(join(HERE, name))), createHash('sha256'))
  .digest('hex')

/** All accounts and all tests have the same samples, and a video takes seconds to draw. */
export async function drawFootageOnce(
  footage: Footage,
  file: string,
  tools: MediaTools,
): Promise<void> {
  const name = createHash('sha256')
    .update(DRAWINGS_DIGEST + JSON.stringify(footage))
    .digest('hex')
  const kept = join(CACHE, name)
  try {
    await copyFile(kept, file)
  } catch {
    await drawFootage(footage, file, tools)
    // Where nothing can be kept, it is drawn again the next time.
    await keep(file, kept).catch(() => undefined)
  }
}

async function keep(file: string, kept: string): Promise<void> {
  const part = `${kept}.${randomUUID()}`
  await mkdir(CACHE, { recursive: true })
  await copyFile(file, part)
  await rename(part, kept)
}
