/** The global scope of the audio thread, which the standard type library leaves out. */

declare const currentFrame: number

declare abstract class AudioWorkletProcessor {
  readonly port: MessagePort
  abstract process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean
}

declare function registerProcessor(
  name: string,
  processor: new (options: { processorOptions?: { voiceIndex: number } }) => AudioWorkletProcessor,
): void
