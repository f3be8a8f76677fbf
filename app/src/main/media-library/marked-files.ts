import { isAbsolute } from 'node:path'

import { z } from 'zod'

import { readJsonFile, writeJsonFileAtomically } from './json-file.ts'
import { createJsonStore } from './json-store.ts'

export type MarkedFiles = {
  /**
   * For each path a mark that nobody can guess, and that leads back to it after a restart; empty
   * for what is no path.
   */
  mark(paths: readonly string[]): Promise<string[]>
  pathOf(mark: string): Promise<string | undefined>
  /** These files are known by their content now. */
  forgetSoon(marks: readonly string[]): Promise<void>
}

const DAY_MS = 24 * 60 * 60 * 1000
const KEPT_MS = 30 * DAY_MS
/** A page may be killed before it has written down what its file has become. */
const KEPT_ONCE_REGISTERED_MS = DAY_MS
const MAX_MARKS = 2000

const markedFileSchema = z.object({
  mark: z.uuid(),
  path: z.string().refine(isAbsolute),
  /** In milliseconds since 1970. */
  expiresAt: z.int(),
})

const fileSchema = z.object({ files: z.array(markedFileSchema) })

type MarkedFile = z.output<typeof markedFileSchema>

const readMarkedFiles = async (path: string): Promise<Map<string, MarkedFile>> => {
  try {
    const known = await readJsonFile(path, fileSchema)
    return new Map(known?.files.map((file) => [file.mark, file]))
  } catch (error) {
    // Without it, a few files must be chosen again; new ones must not wait for its repair.
    console.error(`The marks of files could not be read from ${path}`, error)
    return new Map()
  }
}

export const createMarkedFiles = (path: string, now = Date.now): MarkedFiles => {
  const store = createJsonStore(
    () => readMarkedFiles(path),
    (files) => writeJsonFileAtomically(path, { files: [...files.values()] }),
  )

  const save = async (): Promise<void> => {
    const files = await store.state()
    const surplus = files.size - MAX_MARKS
    const soonestFirst = [...files.values()].toSorted((a, b) => a.expiresAt - b.expiresAt)
    for (const [index, { mark, expiresAt }] of soonestFirst.entries()) {
      if (index < surplus || expiresAt <= now()) files.delete(mark)
    }
    // Until the application ends, the marks lead to their files all the same.
    await store.save().catch((error: unknown) => {
      console.error(`The marks of files could not be written to ${path}`, error)
    })
  }

  return {
    async mark(paths) {
      const files = await store.state()
      const expiresAt = now() + KEPT_MS
      const marks = paths.map((marked) => {
        if (!isAbsolute(marked)) return ''
        const mark = crypto.randomUUID()
        files.set(mark, { mark, path: marked, expiresAt })
        return mark
      })
      await save()
      return marks
    },

    async pathOf(mark) {
      const file = (await store.state()).get(mark)
      return file && file.expiresAt > now() ? file.path : undefined
    },

    async forgetSoon(marks) {
      const files = await store.state()
      const latest = now() + KEPT_ONCE_REGISTERED_MS
      for (const mark of marks) {
        const file = files.get(mark)
        if (file) file.expiresAt = Math.min(file.expiresAt, latest)
      }
      await save()
    },
  }
}
