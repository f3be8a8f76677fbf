import { stat } from 'node:fs/promises'

/** Whether the path still names a regular file of the recorded size. */
export const isUnchangedOnDisk = async (file: {
  path: string
  sizeBytes: number
}): Promise<boolean> => {
  try {
    const found = await stat(file.path)
    return found.isFile() && found.size === file.sizeBytes
  } catch {
    return false
  }
}
