import { open, readFile, rename, rm } from 'node:fs/promises'

import type { z } from 'zod'

const isMissingFile = (error: unknown): boolean =>
  error instanceof Error && 'code' in error && error.code === 'ENOENT'

/** Null when there is no such file; any other trouble is the caller's. */
export const readJsonFile = async <Schema extends z.ZodType>(
  path: string,
  schema: Schema,
): Promise<z.output<Schema> | null> => {
  let text: string
  try {
    text = await readFile(path, 'utf8')
  } catch (error) {
    if (isMissingFile(error)) return null
    throw error
  }
  return schema.parse(JSON.parse(text))
}

/** The old file stays whole until the new one has reached the disk. */
export const writeJsonFileAtomically = async (path: string, value: unknown): Promise<void> => {
  const temporary = `${path}.${process.pid}.tmp`
  try {
    // It names the person's own files, which is nothing for other users of this computer.
    await using file = await open(temporary, 'w', 0o600)
    await file.writeFile(JSON.stringify(value, null, '\t'))
    await file.sync()
  } catch (error) {
    await rm(temporary, { force: true })
    throw error
  }
  await rename(temporary, path)
}
