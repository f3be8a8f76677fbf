/*
 * Loads a picture off screen to learn whether it is wide, square or tall.
 */
import { useEffect, useState } from 'react'

export type ImageOrientation = 'horizontal' | 'square' | 'vertical'

/** Nothing until the picture has been loaded and measured. */
export function useImageOrientation(url: string | null | undefined): ImageOrientation | undefined {
  const [measured, setMeasured] = useState<{ url: string; orientation: ImageOrientation }>()
  useEffect(() => {
    if (!url) return
    const image = new Image()
    image.addEventListener('load', () => {
      setMeasured({ url, orientation: orientationOf(image) })
    })
    image.src = url
    return () => {
      image.src = ''
    }
  }, [url])
  // The measurement carries its url, so right after a change the former picture's orientation is
  // not returned for the new one. If loading fails, the result stays undefined.
  return measured?.url === url ? measured?.orientation : undefined
}

function orientationOf({ naturalWidth, naturalHeight }: HTMLImageElement): ImageOrientation {
  if (naturalWidth === naturalHeight) return 'square'
  return naturalWidth > naturalHeight ? 'horizontal' : 'vertical'
}
