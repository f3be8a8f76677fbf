import type { StoredMedia } from '../media/media-record.ts'
import type { SpokenWord } from '../media/speech.ts'
import type { Hearing } from '../media/transcripts.ts'

/** A video of a run, and what is said in it. */
export type HeardVideo = { source: StoredMedia; hearing: Hearing }

export const wordsIn = ({ hearing }: HeardVideo): SpokenWord[] =>
  hearing.kind === 'heard' ? hearing.words : []
