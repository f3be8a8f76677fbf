/**
 * Builds a complete WAV file in memory: a 44-byte header followed by the samples, with all numbers
 * in little-endian order as the format demands.
 */
const HEADER_BYTES = 44
const BYTES_PER_SAMPLE = 2

/** One channel of 16-bit PCM. */
export function encodeWav(samples: Float32Array, sampleRate: number): ArrayBuffer {
  const dataBytes = samples.length * BYTES_PER_SAMPLE
  const buffer = new ArrayBuffer(HEADER_BYTES + dataBytes)
  const view = new DataView(buffer)
  const writeText = (offset: number, text: string) =>
    new TextEncoder().encodeInto(text, new Uint8Array(buffer, offset))
  writeText(0, 'RIFF')
  // Counts the bytes after this field, hence less 8: 100 samples take 200 bytes, the file 244, and
  // this holds 236.
  view.setUint32(4, buffer.byteLength - 8, true)
  writeText(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true)
  view.setUint16(32, BYTES_PER_SAMPLE, true)
  view.setUint16(34, BYTES_PER_SAMPLE * 8, true)
  writeText(36, 'data')
  view.setUint32(40, dataBytes, true)
  samples.forEach((sample, index) => {
    // Clamped first, because setInt16 wraps: 1.5 becomes 32767 instead of turning negative. -1
    // becomes -32767.
    const level = Math.round(Math.max(-1, Math.min(1, sample)) * 0x7fff)
    view.setInt16(HEADER_BYTES + index * BYTES_PER_SAMPLE, level, true)
  })
  return buffer
}
