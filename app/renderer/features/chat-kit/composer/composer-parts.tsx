import { ArrowUpIcon } from 'lucide-react'
import { type HTMLMotionProps, motion, useReducedMotion } from 'motion/react'
import { type ComponentProps, type KeyboardEvent, useId } from 'react'

import { cn, IconButton } from '../../../design-system/index.ts'

/** Composers that share it glide into each other's place when the page changes. */
export const COMPOSER_MORPH_ID = 'chat-composer'

const COMPOSER_LAYOUT_SPRING = { type: 'spring', bounce: 0, duration: 0.5 } as const

type ComposerFormProps = Omit<HTMLMotionProps<'form'>, 'onSubmit'> & {
  morphId?: string
  onSubmit: () => void
}

export function ComposerForm({ morphId, onSubmit, className, ...rest }: ComposerFormProps) {
  const isStill = useReducedMotion()
  const instance = useId()
  return (
    <motion.form
      layoutId={morphId}
      layout={morphId ? 'position' : false}
      // Constant, or every keystroke would measure the layout; its own, or nothing would glide.
      layoutDependency={instance}
      transition={isStill ? { duration: 0 } : COMPOSER_LAYOUT_SPRING}
      onSubmit={(event) => {
        event.preventDefault()
        // Forms in the composer's dialogs bubble up to it through their portals.
        if (event.target === event.currentTarget) onSubmit()
      }}
      className={cn(
        'flex w-full flex-col gap-1 rounded-card border border-outline bg-surface p-2.5 text-on-surface shadow-small transition-[border-color,box-shadow] duration-200',
        'has-[textarea:focus]:border-main/45 has-[textarea:focus]:ring-4 has-[textarea:focus]:ring-main/10',
        className,
      )}
      {...rest}
    />
  )
}

export function ComposerTextBox({
  label,
  onEnter,
  className,
  ...rest
}: ComponentProps<'textarea'> & { id: string; label: string; onEnter: () => void }) {
  function sendOnEnter(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    onEnter()
  }
  return (
    <>
      <label htmlFor={rest.id} className="sr-only">
        {label}
      </label>
      <textarea
        rows={1}
        onKeyDown={sendOnEnter}
        className={cn(
          'scrollbar-thin field-sizing-content max-h-48 w-full resize-none bg-transparent px-2 py-1.5 text-body-1 outline-none placeholder:text-on-surface-muted',
          className,
        )}
        {...rest}
      />
    </>
  )
}

type SendButtonProps = { canSend: boolean; label: string; isSending?: boolean }

export function SendButton({ canSend, label, isSending = false }: SendButtonProps) {
  const isInUse = canSend || isSending
  return (
    <IconButton
      type="submit"
      size="sm"
      shape="pill"
      variant={isInUse ? 'solid' : 'tinted'}
      intent={isInUse ? 'main' : 'neutral'}
      disabled={!canSend}
      isLoading={isSending}
      aria-label={label}
    >
      <ArrowUpIcon />
    </IconButton>
  )
}
