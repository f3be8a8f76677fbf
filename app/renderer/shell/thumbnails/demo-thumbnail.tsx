import { useImageOrientation } from './use-image-orientation.ts'

export type DemoThumbnailProps = { src: string | null | undefined; width: number; height: number }

/** A picture that covers its box, or stands upright in the middle when it is taller than wide. */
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
      className={
        isVertical ? 'mx-auto aspect-9/16 h-full w-auto object-cover' : 'size-full object-cover'
      }
    />
  )
}
