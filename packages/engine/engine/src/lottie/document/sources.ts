import { fieldOf, recordsOf, textOf } from './loose-json.ts'

export const bytesOfBase64 = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0))

/** The document inside a data URL; nothing for any other address. */
export const parseInlineLottie = (text: string): unknown => {
  if (!text.startsWith('data:')) return undefined
  const comma = text.indexOf(',')
  if (comma < 0) throw new Error('Invalid inline Lottie data URL')
  const payload = text.slice(comma + 1)
  return JSON.parse(
    text.slice(0, comma).includes(';base64')
      ? new TextDecoder().decode(bytesOfBase64(payload))
      : decodeURIComponent(payload),
  )
}

/** Changes the document, so that its images are still found once it is away from its address. */
export const resolveLottieImagePaths = (document: unknown, documentUrl: string): void => {
  for (const asset of recordsOf(fieldOf(document, 'assets'))) {
    const path = textOf(asset.p)
    if (!path || asset.e) continue
    asset.p = new URL(textOf(asset.u) + path, documentUrl).href
    asset.u = ''
  }
}
