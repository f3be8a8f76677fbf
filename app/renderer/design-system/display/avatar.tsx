/*
 * Shows a round picture with a fallback, on top of Base UI's headless avatar, which decides which
 * of the two is seen. The root shares its variant through a context, so that picture and fallback
 * can shrink to leave a ring of the root's gradient visible around them.
 */
import { Avatar as HeadlessAvatar } from '@base-ui/react/avatar'
import { type ComponentProps, createContext, type ReactNode, useContext } from 'react'

import { cn, tv, type VariantProps } from '../variants.ts'

const avatarVariants = tv({
  base: 'relative inline-flex shrink-0 overflow-hidden rounded-full text-on-main select-none',
  variants: {
    size: {
      sm: 'size-12 text-body-1',
      md: 'size-16 text-headline-2',
      lg: 'size-20 text-display',
    },
    variant: {
      default: 'bg-main',
      outline: 'border-2 border-main-variant bg-main',
      'outline-gradient': 'bg-main-gradient',
    },
  },
})

type AvatarVariant = NonNullable<VariantProps<typeof avatarVariants>['variant']>

const AvatarContext = createContext<AvatarVariant>('default')

export type AvatarProps = ComponentProps<'span'> & VariantProps<typeof avatarVariants>

export function Avatar({ size = 'sm', variant = 'default', className, ...rest }: AvatarProps) {
  return (
    <AvatarContext value={variant}>
      <HeadlessAvatar.Root className={avatarVariants({ size, variant, className })} {...rest} />
    </AvatarContext>
  )
}

// Inside a gradient ring, picture and initials leave two pixels of it free.
const INSET = 'absolute inset-0.5 size-auto rounded-full'

export type AvatarImageProps = ComponentProps<'img'>

export function AvatarImage({ className, ...rest }: AvatarImageProps) {
  // The ring is the root's own background showing through. An absolutely placed image does not
  // stretch between its insets, so its size is also given: in a 48px avatar it is 44px, two pixels
  // short on each side.
  const hasRing = useContext(AvatarContext) === 'outline-gradient'
  return (
    <HeadlessAvatar.Image
      className={cn(
        'aspect-square size-full object-cover',
        hasRing && `${INSET} h-[calc(100%-4px)] w-[calc(100%-4px)]`,
        className,
      )}
      {...rest}
    />
  )
}

export type AvatarFallbackProps = ComponentProps<'span'> & { name?: string; children?: ReactNode }

/**
 * A given `name` wins over the children, even when it is empty. The children are shown only when
 * `name` is undefined.
 */
export function AvatarFallback({ name, className, children, ...rest }: AvatarFallbackProps) {
  const hasRing = useContext(AvatarContext) === 'outline-gradient'
  return (
    <HeadlessAvatar.Fallback
      className={cn(
        'flex size-full items-center justify-center rounded-full font-bold uppercase',
        hasRing && `${INSET} bg-main`,
        className,
      )}
      {...rest}
    >
      {name === undefined ? children : initialsOf(name)}
    </HeadlessAvatar.Fallback>
  )
}

/**
 * Takes the first character of the first two words: 'anna maria berg' gives 'am', which the
 * fallback's class shows in capitals. Spreading a word splits it by code points, so a character
 * outside the basic plane is not cut in half. An empty word adds nothing.
 */
function initialsOf(name: string): string {
  const words = name.split(' ').slice(0, 2)
  return words.map((word) => [...word][0] ?? '').join('')
}
