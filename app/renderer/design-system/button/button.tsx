import type { ComponentProps, MouseEvent, ReactNode } from 'react'

import { createSlot, Slottable, type SlottedElement } from '../slot.tsx'
import { Spinner } from '../spinner.tsx'
import { type ButtonLook, buttonVariants, iconButtonVariants } from './button-variants.ts'

const ButtonSlot = createSlot('Button')

export type ButtonProps = ComponentProps<'button'> &
  ButtonLook & {
    isLoading?: boolean
    /** Shown beside the spinner in place of the normal content. */
    loadingText?: ReactNode
    asChild?: boolean
  }

// A loading button keeps its focus and its place in the tab order, but answers to nothing.
const SILENCED_HANDLERS = {
  onClick: (event: MouseEvent) => event.preventDefault(),
  onMouseDown: undefined,
  onMouseUp: undefined,
  onMouseEnter: undefined,
  onMouseLeave: undefined,
  onMouseOver: undefined,
  onMouseOut: undefined,
  onKeyDown: undefined,
  onKeyPress: undefined,
  onKeyUp: undefined,
  onSubmit: undefined,
}

export function Button({
  variant = 'solid',
  intent = 'main',
  size = 'md',
  shape = 'rounded',
  disabled,
  isLoading,
  loadingText,
  asChild = false,
  className,
  children,
  ...rest
}: ButtonProps) {
  const attributes = {
    type: asChild ? undefined : ('button' as const),
    disabled,
    'aria-busy': isLoading,
    'aria-live': isLoading ? ('assertive' as const) : ('off' as const),
    ...rest,
    ...(isLoading && SILENCED_HANDLERS),
    className: buttonVariants({
      variant,
      intent,
      size,
      shape,
      isDisabled: Boolean(disabled || isLoading),
      className,
    }),
  }
  const contentOf = (content: ReactNode) =>
    isLoading ? <LoadingContent text={loadingText}>{content}</LoadingContent> : content
  if (!asChild) return <button {...attributes}>{contentOf(children)}</button>
  return (
    <ButtonSlot {...attributes}>
      <Slottable child={children as SlottedElement}>{contentOf}</Slottable>
    </ButtonSlot>
  )
}

function LoadingContent({ text, children }: { text?: ReactNode; children: ReactNode }) {
  if (text) {
    return (
      <>
        <Spinner />
        {text}
      </>
    )
  }
  return (
    <>
      <span className="absolute inset-0 grid place-items-center">
        <Spinner />
      </span>
      <span aria-hidden className="invisible inline-flex items-center gap-[inherit]">
        {children}
      </span>
    </>
  )
}

/** The button that hands out a video, by export or download; in all it takes a `Button`. */
export function ButtonExport(props: ButtonProps) {
  return <Button {...props} />
}

export type IconButtonProps = Omit<ButtonProps, 'size' | 'loadingText'> & {
  size?: 'xs' | 'sm' | 'md' | 'lg'
}

/** A square button around one icon; its accessible name is the `aria-label` it is given. */
export function IconButton({
  variant = 'tinted',
  intent = 'basic',
  size = 'md',
  disabled = false,
  className,
  ...rest
}: IconButtonProps) {
  return (
    <Button
      variant={variant}
      intent={intent}
      size="icon"
      disabled={disabled}
      className={iconButtonVariants({ size, className })}
      {...rest}
    />
  )
}
