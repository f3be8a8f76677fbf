import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const isExecutable = (path: string): boolean => {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** The full path of the first of these programs that one of the folders holds. */
export const findProgramIn = (
  folders: readonly string[],
  ...names: readonly string[]
): string | undefined =>
  names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable)

/** Looks in the folders of PATH. */
export const findProgram = (...names: readonly string[]): string | undefined =>
  findProgramIn((process.env.PATH ?? '').split(delimiter).filter(Boolean), ...names)
