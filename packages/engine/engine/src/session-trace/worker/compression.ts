/**
 * Compresses and hashes bytes with the platform's own streams and Web Crypto. The gzip stream is
 * read to its end, so the whole result lies in memory.
 */
export const gzipOf = async (bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> => {
  const compressed = new Blob([bytes]).stream().pipeThrough(new CompressionStream('gzip'))
  return new Uint8Array(await new Response(compressed).arrayBuffer())
}

/** SHA-256 as lower-case hexadecimal digits. */
export const hashOf = async (bytes: Uint8Array<ArrayBuffer>): Promise<string> =>
  new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)).toHex()
