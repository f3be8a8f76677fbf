/**
 * Takes the bytes of an answer out of its stream, a piece at a time. All pieces use the same memory,
 * since new memory costs as much time as the bytes themselves: each holds until the next is asked for.
 */
export type BodyReader = {
  /** The next bytes, fewer than asked for only when the answer ends. */
  read(length: number): Promise<Uint8Array>
  /** To be called when no more is wanted. */
  cancel(): void
}

export const createBodyReader = (body: ReadableStream<Uint8Array>): BodyReader => {
  const reader = body.getReader({ mode: 'byob' })
  let buffer = new ArrayBuffer(0)
  return {
    async read(length) {
      if (buffer.byteLength < length) buffer = new ArrayBuffer(length)
      let filled = 0
      while (filled < length) {
        const free = new Uint8Array(buffer, filled, length - filled)
        const { done, value } = await reader.read(free)
        // The stream takes the memory for itself and gives it back with the bytes.
        if (value) buffer = value.buffer
        if (done) break
        filled += value.length
      }
      return new Uint8Array(buffer, 0, filled)
    },
    cancel() {
      reader.cancel().catch(() => undefined)
    },
  }
}
