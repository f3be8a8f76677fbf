const MAX_SIDE = 160
const FRAME_SECONDS = 0.5
const JPEG_QUALITY = 0.8

type Picture = { source: CanvasImageSource; width: number; height: number }

async function loadImage(url: string): Promise<Picture> {
  const source = Object.assign(new Image(), { src: url })
  await source.decode()
  // A drawing may have no size of its own.
  return {
    source,
    width: source.naturalWidth || MAX_SIDE,
    height: source.naturalHeight || MAX_SIDE,
  }
}

function loadFrame(url: string): Promise<Picture> {
  return new Promise((resolve, reject) => {
    const video = Object.assign(document.createElement('video'), {
      muted: true,
      playsInline: true,
      preload: 'auto',
      src: url,
    })
    video.addEventListener('error', reject)
    video.addEventListener('loadedmetadata', () => {
      video.currentTime = Math.min(FRAME_SECONDS, video.duration / 2 || 0)
    })
    video.addEventListener('seeked', () =>
      resolve({ source: video, width: video.videoWidth, height: video.videoHeight }),
    )
  })
}

/** A small data URL of an image or a video; null for whatever cannot be drawn. */
export async function brandThumbnailOf(file: File): Promise<string | null> {
  const isImage = file.type.startsWith('image/')
  if (!isImage && !file.type.startsWith('video/')) return null
  const url = URL.createObjectURL(file)
  try {
    const { source, width, height } = await (isImage ? loadImage(url) : loadFrame(url))
    const scale = Math.min(1, MAX_SIDE / Math.max(width, height))
    const canvas = document.createElement('canvas')
    canvas.width = Math.max(1, Math.round(width * scale))
    canvas.height = Math.max(1, Math.round(height * scale))
    const context = canvas.getContext('2d')
    if (!context) return null
    context.drawImage(source, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL(
      isImage && file.type !== 'image/jpeg' ? 'image/png' : 'image/jpeg',
      JPEG_QUALITY,
    )
  } catch {
    return null
  } finally {
    URL.revokeObjectURL(url)
  }
}
