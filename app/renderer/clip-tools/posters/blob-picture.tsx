import { useCallback } from 'react'

export function BlobPicture({ blob, className }: { blob: Blob; className: string }) {
  const show = useCallback(
    (image: HTMLImageElement) => {
      const url = URL.createObjectURL(blob)
      image.src = url
      return () => {
        image.removeAttribute('src')
        URL.revokeObjectURL(url)
      }
    },
    [blob],
  )
  return <img ref={show} alt="" decoding="sync" draggable={false} className={className} />
}
