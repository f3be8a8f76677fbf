const ECHO_MODULE = `data:text/javascript,${encodeURIComponent(`
  registerProcessor('echo', class extends AudioWorkletProcessor {
    constructor() {
      super()
      this.port.onmessage = ({ data }) => this.port.postMessage(data)
    }
    process() {
      return true
    }
  })
`)}`

/** Completes when the audio thread has handled what was sent to it before, and its replies came. */
export const createRoundTrip = async (context: BaseAudioContext): Promise<() => Promise<void>> => {
  await context.audioWorklet.addModule(ECHO_MODULE)
  const { port } = new AudioWorkletNode(context, 'echo', { numberOfInputs: 0 })
  return () =>
    new Promise((resolve) => {
      port.onmessage = () => resolve()
      port.postMessage('')
    })
}
