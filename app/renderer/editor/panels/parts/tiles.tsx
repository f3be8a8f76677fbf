/*
 * Provides a grid of three columns, the named tiles to fill it, and the picture inside a tile. A
 * tile stretches whatever children it gets over its square, so `TilePicture` sets no size of its
 * own and can return nothing, which leaves the tinted square visible.
 */
import { type ComponentProps, useState } from 'react'

import { cn } from '../../../design-system/index.ts'

export function TileGrid({ className, ...rest }: ComponentProps<'div'>) {
  return <div className={cn('grid grid-cols-3 gap-x-2.5 gap-y-3', className)} {...rest} />
}

/**
 * `isPressed` is required, so each tile states whether it is chosen, both to assistive technology
 * and by its ring.
 */
type NamedTileProps = ComponentProps<'button'> & { name: string; isPressed: boolean }

/** A square picture with its name below it. */
export function NamedTile({ name, isPressed, children, ...rest }: NamedTileProps) {
  return (
    <button
      type="button"
      aria-label={name}
      aria-pressed={isPressed}
      title={name}
      className="group/tile flex min-w-0 cursor-pointer flex-col gap-1.5 text-on-surface-muted outline-none hover:text-on-surface aria-pressed:text-on-surface"
      {...rest}
    >
      <span
        className={cn(
          'relative block aspect-square w-full overflow-hidden rounded-field bg-wash/6 ring-offset-2 ring-offset-surface transition-shadow *:absolute *:inset-0 *:size-full',
          'group-focus-visible/tile:outline-3 group-focus-visible/tile:outline-focus',
          isPressed ? 'ring-2 ring-main-solid' : 'ring-outline-high group-hover/tile:ring-2',
        )}
      >
        {children}
      </span>
      <span className="line-clamp-2 w-full text-center text-small font-medium wrap-anywhere">
        {name}
      </span>
    </button>
  )
}

/** Leaves the tile plain when there is no picture, or it does not load. */
export function TilePicture({ src }: { src: string | undefined }) {
  // Remembers which source failed, so a new `src` is tried again while the broken one is not
  // rendered a second time.
  const [failed, setFailed] = useState<string>()
  // An empty `src` is treated like a missing one.
  if (!src || src === failed) return null
  return (
    <img
      src={src}
      alt=""
      loading="lazy"
      draggable={false}
      className="object-cover"
      onError={() => setFailed(src)}
    />
  )
}
