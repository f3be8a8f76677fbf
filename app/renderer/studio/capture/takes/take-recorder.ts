import { type RecordedSegment, runRecorder } from '../../../features/capture/recording/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'

export type RecordedMedia = RecordedSegment

/** Ends the take; nothing when it produced no data. Never rejects. */
export type StopTake = () => Promise<RecordedMedia | undefined>

// Plain MP4 comes last: a platform without an AAC encoder fills it with VP9.
const TAKE_MIME_TYPES = [
  'video/mp4;codecs=avc1,mp4a.40.2',
  'video/webm;codecs=vp9,opus',
  'video/webm;codecs=vp8,opus',
  'video/webm',
  'video/mp4',
]

const pickTakeMimeType = () => TAKE_MIME_TYPES.find((type) => MediaRecorder.isTypeSupported(type))

/** Throws when the platform refuses to record the stream. */
export function startTake(stream: MediaStream, onStoppedItself: () => void): StopTake {
  const recorder = new MediaRecorder(stream, { mimeType: pickTakeMimeType() })
  const { mimeType } = recorder
  const about = (moment: string) => ({ tags: { recorder: moment }, extra: { mimeType } })
  let isAskedToStop = false
  recorder.addEventListener('error', ({ error }) => reportError({ error, ...about('error') }))
  recorder.addEventListener('stop', () => {
    if (isAskedToStop) return
    const message = 'The browser stopped the recording on its own'
    reportError({ message, ...about('stopped-itself') })
    onStoppedItself()
  })
  const take = runRecorder(recorder)

  return () => {
    isAskedToStop = true
    take.stop()
    return take.ended
  }
}
