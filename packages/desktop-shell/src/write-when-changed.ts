import { readFile, writeFile } from 'node:fs/promises'

/** On a full disk, a file that is written anew ends up empty. */
export const writeWhenChanged = async (path: string, text: string): Promise<void> => {
  const existing = await readFile(path, 'utf8').catch(() => '')
  if (existing !== text) await writeFile(path, text)
}
