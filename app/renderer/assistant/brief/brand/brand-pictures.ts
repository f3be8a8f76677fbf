const MAX_SIDE = 160
const LOGO_SIDE = 1_024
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

/** Draws an image, or a frame of a video, so that its longer side has a length; null if that fails. */
async function canvasOf(
  file: File,
  sideOf: (longerSide: number) => number,
): Promise<HTMLCanvasElement | null> {
  const url = URL.createObjectURL(file)
  try {
    const picture = await (file.type.startsWith('image/') ? loadImage(url) : loadFrame(url))
    const { source, width, height } = picture
    const longerSide = Math.max(width, height)
    const scale = sideOf(longerSide) / longerSide
    const canvas = document.createElement('canvas')
    canvas.width = Math.max(1, Math.round(width * scale))
    canvas.height = Math.max(1, Math.round(height * scale))
    const context = canvas.getContext('2d')
    context?.drawImage(source, 0, 0, canvas.width, canvas.height)
    return context && canvas
  } catch {
    return null
  } finally {
    URL.revokeObjectURL(url)
  }
}

/** A small data URL of an image or a video; null for whatever cannot be drawn. */
export async function brandThumbnailOf(file: File): Promise<string | null> {
  const isImage = file.type.startsWith('image/')
  if (!isImage && !file.type.startsWith('video/')) return null
  const canvas = await canvasOf(file, (side) => Math.min(side, MAX_SIDE))
  const isOpaque = !isImage || file.type === 'image/jpeg'
  return canvas?.toDataURL(isOpaque ? 'image/jpeg' : 'image/png', JPEG_QUALITY) ?? null
}

/** A logo as films can show it: nothing that plays them opens a drawing. */
export async function filmLogoOf(file: File): Promise<File> {
  if (file.type !== 'image/svg+xml') return file
  const canvas = await canvasOf(file, () => LOGO_SIDE)
  const blob = canvas && (await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve)))
  return blob
    ? new File([blob], file.name.replace(/(\.svg)?$/i, '.png'), { type: blob.type })
    : file
}
