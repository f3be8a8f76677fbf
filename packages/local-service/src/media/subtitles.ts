import { readFile, writeFile } from 'node:fs/promises'

import type { SpokenWord } from './speech.ts'

/** Writes what captions show of the words in a file; whatever else is known of them stays with the service. */
export async function writeSubtitles(source: string, file: string): Promise<void> {
  const heard = JSON.parse(await readFile(source, 'utf8')) as { words: SpokenWord[] }
  const words = heard.words.map(({ text, start, end }) => ({ text, start, end }))
  await writeFile(file, JSON.stringify({ words }))
}
