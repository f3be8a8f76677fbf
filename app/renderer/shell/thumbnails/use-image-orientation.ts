import { useEffect, useState } from 'react'

export type ImageOrientation = 'horizontal' | 'vertical'

/** Nothing until the picture has been loaded and measured. */
export function useImageOrientation(url: string | null | undefined): ImageOrientation | undefined {
  const [measured, setMeasured] = useState<{ url: string; orientation: ImageOrientation }>()
  useEffect(() => {
    if (!url) return
    const image = new Image()
    image.addEventListener('load', () => {
      const isVertical = image.naturalHeight > image.naturalWidth
      setMeasured({ url, orientation: isVertical ? 'vertical' : 'horizontal' })
    })
    image.src = url
    return () => {
      image.src = ''
    }
  }, [url])
  return measured?.url === url ? measured?.orientation : undefined
}
