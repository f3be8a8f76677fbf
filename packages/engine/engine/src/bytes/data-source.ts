import type { ByteSource } from './byte-source.ts'

export const isDataUrl = (url: string): boolean => url.startsWith('data:')

/** The bytes that a `data:` URL holds. Their digest names them, as the URL may be megabytes long. */
export const openDataSource = async (url: string): Promise<ByteSource> => {
  const bytes = new Uint8Array(await (await fetch(url)).arrayBuffer())
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))
  return {
    id: `data:${digest.toHex()}`,
    size: bytes.length,
    read: async ({ offset, length }) => bytes.slice(offset, offset + length),
  }
}
