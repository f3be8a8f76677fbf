import { pickRecorderMimeType } from '../../../features/capture/index.ts'

export function startTakeRecorder(stream: MediaStream) {
  const recorder = new MediaRecorder(stream, { mimeType: pickRecorderMimeType(stream) })
  const started = Promise.withResolvers<void>()
  const stopped = Promise.withResolvers<Blob>()
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data)
  recorder.onstart = () => started.resolve()
  recorder.onerror = ({ error }) => started.reject(error)
  recorder.onstop = () => {
    started.resolve()
    stopped.resolve(new Blob(chunks, { type: chunks[0]?.type ?? recorder.mimeType }))
  }
  recorder.start()
  return {
    /** On the page's clock. The file begins with the call, well before the recorder says so. */
    startedAt: performance.now(),
    started: started.promise,
    /** Also comes unasked, when the devices are gone. */
    stopped: stopped.promise,
    isWaiting: () => recorder.state === 'paused',
    setWaiting(isWaiting: boolean): void {
      if (isWaiting && recorder.state === 'recording') recorder.pause()
      if (!isWaiting && recorder.state === 'paused') recorder.resume()
    },
    stop(): void {
      if (recorder.state !== 'inactive') recorder.stop()
    },
  }
}
