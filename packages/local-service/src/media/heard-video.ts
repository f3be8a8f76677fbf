import type { StoredMedia } from './media-record.ts'
import type { SpokenWord } from './speech.ts'
import type { Hearing } from './transcripts.ts'

/** A video of a run, and what is said in it. */
export type HeardVideo = { source: StoredMedia; hearing: Hearing }

export const wordsIn = ({ hearing }: HeardVideo): SpokenWord[] =>
  hearing.kind === 'heard' ? hearing.words : []
