/** Passes the whole output on and sends copies of it to the page. */

const BLOCKS_PER_BATCH = 256

/**
 * One run of blocks without a gap: `frameCount` is the sum of the block lengths, and both lists
 * hold one entry per block.
 */
type Batch = { startFrame: number; frameCount: number; left: Float32Array[]; right: Float32Array[] }

/**
 * Copies the blocks one after another into a new buffer, which can then be given away without
 * touching the blocks.
 */
const joined = (blocks: readonly Float32Array[], frames: number): ArrayBuffer => {
  const samples = new Float32Array(frames)
  let at = 0
  for (const block of blocks) {
    samples.set(block, at)
    at += block.length
  }
  return samples.buffer
}

export const registerMasterTap = (name: string): void => {
  registerProcessor(
    name,
    class extends AudioWorkletProcessor {
      #batch: Batch | undefined
      #hasStopped = false
      #lastEnd = 0

      constructor() {
        super()
        // The open batch goes out before 'capture-done', so the page has all samples once it reads
        // that reply.
        this.port.onmessage = ({ data }) => {
          if (data !== 'stop') return
          this.#flush()
          this.#hasStopped = true
          this.port.postMessage({ type: 'capture-done' })
        }
      }

      #flush(): void {
        if (!this.#batch) return
        const { startFrame, frameCount, left, right } = this.#batch
        const channels = [joined(left, frameCount), joined(right, frameCount)]
        const batch = { type: 'capture-batch', startFrame, frameCount, channels }
        // The buffers are transferred, not copied. Each comes from its own call of `joined`, so
        // they differ even where right and left share their blocks.
        this.port.postMessage(batch, channels)
        this.#batch = undefined
      }

      #capture(input: Float32Array[], start: number, length: number): void {
        const batch = this.#batch
        // A batch names only its first frame, so a jump in time must start a new one.
        if (batch && batch.startFrame + batch.frameCount !== start) this.#flush()
        this.#batch ??= { startFrame: start, frameCount: 0, left: [], right: [] }
        // The platform may reuse the input arrays after the call, hence the copy. Without any
        // input the block counts as silence of the same length.
        const left = input[0]?.slice() ?? new Float32Array(length)
        this.#batch.left.push(left)
        this.#batch.right.push(input[1]?.slice() ?? left)
        this.#batch.frameCount += length
        if (this.#batch.left.length === BLOCKS_PER_BATCH) this.#flush()
      }

      process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
        if (this.#hasStopped) return false
        const [input = []] = inputs
        const [output = []] = outputs
        const length = output[0]?.length ?? 0
        // A block starts no earlier than the last one ended, so captured frames never overlap.
        const start = Math.max(currentFrame, this.#lastEnd)
        this.#lastEnd = start + length
        if (input.length > 0) {
          output.forEach((samples, channel) => {
            // An output channel beyond the input's last one repeats that last one, so mono reaches
            // both sides.
            samples.set(input[Math.min(channel, input.length - 1)]!)
          })
        }
        this.#capture(input, start, length)
        return true
      }
    },
  )
}
