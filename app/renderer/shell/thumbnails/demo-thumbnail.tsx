import { useImageOrientation } from './use-image-orientation.ts'

export type DemoThumbnailProps = { src: string | null | undefined; width: number; height: number }

const FITS = {
  horizontal: 'size-full object-cover',
  // Covering a wide box would cut through its headline and captions.
  square: 'size-full object-contain',
  vertical: 'mx-auto aspect-9/16 h-full w-auto object-cover',
}

/** A wide picture covers its box; any other stands in the middle. */
export function DemoThumbnail({ src, width, height }: DemoThumbnailProps) {
  const orientation = useImageOrientation(src)
  if (!src || !orientation) return null
  const isVertical = orientation === 'vertical'
  return (
    <img
      src={src}
      alt=""
      loading="lazy"
      // What is dragged is the entry around it, not a picture file.
      draggable={false}
      width={isVertical ? Math.round((height * 9) / 16) : width}
      height={height}
      className={FITS[orientation]}
    />
  )
}
