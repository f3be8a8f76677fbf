import { createHttpRangeSource, openVideoIndex } from '@kavrix/engine'

export async function fetchMediaBlob(url: string, signal?: AbortSignal): Promise<Blob> {
  const answer = await fetch(url, { signal })
  if (!answer.ok) throw new Error(`Media request failed: ${answer.status}`)
  return answer.blob()
}

export async function fetchMediaJson(url: string, signal?: AbortSignal): Promise<unknown> {
  return JSON.parse(await (await fetchMediaBlob(url, signal)).text())
}

/** In pixels, of a video or a picture. */
export async function readMediaSize(url: string, kind: string) {
  if (kind === 'video') {
    const source = createHttpRangeSource({ id: url, url })
    const { video } = await openVideoIndex({ assetId: url, key: url, source })
    return { width: video.width, height: video.height }
  }
  const picture = await createImageBitmap(await fetchMediaBlob(url))
  const { width, height } = picture
  picture.close()
  return { width, height }
}
