import { appendFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'

import type { HearingNotes } from '@kavrix/speech'

type Note = Parameters<HearingNotes['set']>

/** A crash may have cut a line off. */
const notesIn = (line: string): Note[] => {
  try {
    return [JSON.parse(line) as Note]
  } catch {
    return []
  }
}

/** Notes in a file, which outlive the service. */
export async function openHearingNotes(path: string): Promise<HearingNotes> {
  const lines = await readFile(path, 'utf8').catch(() => '')
  const notes = new Map(lines.split('\n').flatMap(notesIn))
  return {
    get: (startMs) => notes.get(startMs),
    set(startMs, heard) {
      if (notes.has(startMs)) return
      notes.set(startMs, heard)
      appendFileSync(path, `\n${JSON.stringify([startMs, heard])}`)
    },
  }
}
