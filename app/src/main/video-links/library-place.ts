import { existsSync } from 'node:fs'
import { rename } from 'node:fs/promises'

import { hashFile, numberedPath } from '../media-library/index.ts'
import type { MediaRegistry } from '../media-library/index.ts'

type Registry = Pick<MediaRegistry, 'list' | 'locate'>

const isRegistered = async (path: string, registry: Registry): Promise<boolean> => {
  for (const file of await registry.list()) {
    if (file.path === path && (await registry.locate(file.hash))) return true
  }
  return false
}

const haveSameContent = async (path: string, otherPath: string): Promise<boolean> =>
  (await hashFile(path)) === (await hashFile(otherPath))

/**
 * Moves a file to its name in the library and gives the path that it took. A registered file
 * under that name, on which projects may rest, is replaced only by equal content.
 */
export const moveIntoLibrary = async (
  path: string,
  libraryPath: string,
  registry: Registry,
): Promise<string> => {
  for (let attempt = 0; ; attempt += 1) {
    const candidate = numberedPath(libraryPath, attempt)
    const isFree =
      !existsSync(candidate) ||
      ((await isRegistered(candidate, registry))
        ? await haveSameContent(path, candidate)
        : attempt === 0)
    if (!isFree) continue
    await rename(path, candidate)
    return candidate
  }
}
