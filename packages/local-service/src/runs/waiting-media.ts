import type { StoredMedia } from '../media/media-record.ts'
import type { StoredRun } from './stored-run.ts'

/** What a run waits for before it can begin; nothing when every source can be played. */
export function waitingReasonOf(sources: StoredMedia[]): StoredRun['waitingFor'] {
  const waiting = sources.find(({ playback }) => playback === null)
  if (!waiting) return null
  if (waiting.transcoding?.status === 'FAILED') throw new Error('A source can not be read')
  if (waiting.import && waiting.status !== 'READY') return 'IMPORT'
  return waiting.status === 'READY' ? 'TRANSCODING' : 'UPLOAD'
}
