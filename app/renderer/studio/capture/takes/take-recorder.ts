import { reportError } from '../../../foundation/error-reporting/index.ts'

export type RecordedMedia = { blob: Blob; mimeType: string }

/** Ends the take; nothing when it produced no data. Never rejects. */
export type StopTake = () => Promise<RecordedMedia | undefined>

// Plain MP4 comes last: a platform without an AAC encoder fills it with VP9.
const TAKE_MIME_TYPES = [
  'video/mp4;codecs=avc1,mp4a',
  'video/webm;codecs=vp9,opus',
  'video/webm;codecs=vp8,opus',
  'video/webm',
  'video/mp4',
]

const LONGEST_WAIT_FOR_ENCODER_MS = 10_000
/** A recorder that never got a frame still writes a header. */
const EMPTY_FILE_BYTES = 256

const pickTakeMimeType = () => TAKE_MIME_TYPES.find((type) => MediaRecorder.isTypeSupported(type))

/** Throws when the platform refuses to record the stream. */
export function startTake(stream: MediaStream, onStoppedItself: () => void): StopTake {
  const recorder = new MediaRecorder(stream, { mimeType: pickTakeMimeType() })
  // A recorder forgets its type when it stops.
  const mimeType = recorder.mimeType || 'video/webm'
  const about = (moment: string) => ({ tags: { recorder: moment }, extra: { mimeType } })
  const chunks: Blob[] = []
  const stopped = Promise.withResolvers<void>()
  const encoding = Promise.withResolvers<void>()
  let isAskedToStop = false

  recorder.addEventListener('start', () => encoding.resolve())
  recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data))
  recorder.addEventListener('error', ({ error }) => reportError({ error, ...about('error') }))
  recorder.addEventListener('stop', () => {
    stopped.resolve()
    if (isAskedToStop) return
    const message = 'The browser stopped the recording on its own'
    reportError({ message, ...about('stopped-itself') })
    onStoppedItself()
  })
  recorder.start()

  return async () => {
    isAskedToStop = true
    // Stopped before a slow encoder has put out its first frame, the whole take would be lost.
    const patience = setTimeout(encoding.resolve, LONGEST_WAIT_FOR_ENCODER_MS)
    await Promise.race([encoding.promise, stopped.promise])
    clearTimeout(patience)
    try {
      // One that is inactive already may still owe its data, which comes before its stop event.
      if (recorder.state !== 'inactive') recorder.stop()
      await stopped.promise
    } catch (error) {
      reportError({ error, ...about('stop') })
    }
    const blob = new Blob(chunks, { type: mimeType })
    return blob.size > EMPTY_FILE_BYTES ? { blob, mimeType } : undefined
  }
}
