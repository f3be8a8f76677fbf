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

const pickTakeMimeType = () => TAKE_MIME_TYPES.find((type) => MediaRecorder.isTypeSupported(type))

/** Throws when the platform refuses to record the stream. */
export function startTake(stream: MediaStream, onStoppedItself: () => void): StopTake {
  const recorder = new MediaRecorder(stream, { mimeType: pickTakeMimeType() })
  // A recorder forgets its type when it stops.
  const mimeType = recorder.mimeType || 'video/webm'
  const about = (moment: string) => ({ tags: { recorder: moment }, extra: { mimeType } })
  const chunks: Blob[] = []
  const stopped = Promise.withResolvers<void>()
  let isAskedToStop = false

  recorder.addEventListener('dataavailable', ({ data }) => {
    if (data.size > 0) chunks.push(data)
  })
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
    try {
      // One that is inactive already may still owe its data, which comes before its stop event.
      if (recorder.state !== 'inactive') recorder.stop()
      await stopped.promise
    } catch (error) {
      reportError({ error, ...about('stop') })
    }
    return chunks.length > 0 ? { blob: new Blob(chunks, { type: mimeType }), mimeType } : undefined
  }
}
