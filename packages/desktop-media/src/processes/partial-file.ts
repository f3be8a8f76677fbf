import { open, rm } from 'node:fs/promises'

export const PARTIAL_ENDING = '.partial.mp4'

/** Where ffmpeg writes a file that is to appear whole under its own name. */
export const partialPathOf = (output: string): string => `${output}${PARTIAL_ENDING}`

/**
 * Also wanted before a new file is begun: a tool that outlived a crash may still write to the old
 * one, and then does so out of the way.
 */
export const removeUnfinished = (path: string): Promise<void> => rm(path, { force: true })

/** A power cut soon after must not leave an empty file under the final name. */
export const reachDisk = async (path: string): Promise<void> => {
  await using file = await open(path, 'r+')
  await file.sync()
}
